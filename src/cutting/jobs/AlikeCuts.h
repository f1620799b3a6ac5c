// Numbers for what a cutter does with the objects of a job: those that it cuts alike have the same.
#pragma once

#include <map>

#include "cutting/jobs/VyrnCutJob.h"
#include "output/LinesOnOthers.h"

class AlikeCuts {
 public:
  AlikeCuts(const CZR_VyrnCutJob& job, bool isLaser) : m_job(job), m_isLaser(isLaser) {}  // which must outlive it
  std::size_t NumberOf(const CZR_VyrnObject& object);

 private:
  // Its tool; a laser knows that by the stroke.
  using Doing = std::tuple<CZR_String, CutDrawType, std::size_t, unsigned, bool>;

  const CZR_VyrnCutJob& m_job;
  const bool m_isLaser;
  PresetNumbers m_presets{};
  std::map<Doing, std::size_t> m_numbers{};
};
