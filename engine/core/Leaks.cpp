// What the leak check needn't tell. Fontconfig refers to its patterns by offsets instead of addresses, so that they only
// seem lost; Mesa 25 loses some memory with each window.
#ifdef SANITIZED
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\nleak:libGLX_mesa"; }
#endif
