#pragma once
#include "game/startup/ILoadingTask.h"

namespace game {

// The first tasks of the start. They finish inside Start.

class InitConfigTask final : public ILoadingTask {
 public:
  void Start() override;
  int Weight() const override { return 1; }
  std::string ErrorMsg() const override { return m_errorMsg; }
  std::string ErrorCode() const override { return "CON"; }

 private:
  std::string m_errorMsg;
};

// The player's language and the texts that came with the game.
class InitLocalesTask final : public ILoadingTask {
 public:
  void Start() override;
  int Weight() const override { return 1; }
  std::string ErrorCode() const override { return "ILT"; }
};

class InitNetworkTask final : public ILoadingTask {
 public:
  void Start() override;
  int Weight() const override { return 0; }
  std::string ErrorMsg() const override { return m_errorMsg; }
  std::string ErrorCode() const override { return "INT"; }

 private:
  std::string m_errorMsg;
};

// Tells of the session once analytics has started, which is after the sign-in.
class InitStatisticsTask final : public ILoadingTask {
 public:
  void Start() override;
  void Stop() override;
  int Weight() const override { return 0; }
  float Progress() const override { return 0; }
  std::string ErrorCode() const override { return {}; }
};

}  // namespace game
