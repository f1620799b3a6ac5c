/*
 * Builds the program's default spdlog logger from two sinks: the terminal, which gets warnings and
 * worse, and a daily file, which is left out when spdlog cannot open it.
 */
#include "app/start/StartupLog.h"

#include <spdlog/sinks/daily_file_sink.h>
#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

void ZR_StartLog(const CZR_Path& folder) {
  constexpr int kFiles = 7;
  const auto terminal = std::make_shared<spdlog::sinks::stderr_color_sink_mt>();
  terminal->set_level(spdlog::level::warn);
  std::vector<spdlog::sink_ptr> sinks = {terminal};
  try {
    const CZR_Path file = CZR_Path().SetInFolder("zandrel.log", folder);
    // The day's file begins at 0:00 and is appended to on a restart; spdlog keeps seven of them.
    sinks.push_back(std::make_shared<spdlog::sinks::daily_file_sink_mt>(file.GetPath(), 0, 0, false, kFiles));
  } catch (const spdlog::spdlog_ex& error) {
    spdlog::warn("There is no log in {}: {}", folder.GetPath(), error.what());
  }
  auto log = std::make_shared<spdlog::logger>("zandrel", sinks.begin(), sinks.end());
  log->flush_on(spdlog::level::info);  // the last line before a crash counts most
  spdlog::set_default_logger(std::move(log));
}
