// The translation unit whose compilation makes the precompiled header.
