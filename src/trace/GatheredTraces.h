// Gathers several traces of one picture, which become one object of the page, or one file.
#pragma once

#include "core/files/WriteResult.h"
#include "trace/TraceRun.h"

class GatheredTraces {
 public:
  bool IsEmpty() const { return m_traces.empty(); }
  // Adds a trace, with its part of the picture if the settings ask for that. False: the picture
  // cannot be read any more.
  bool Add(ObjectPtr traced, const TraceRun& run);
  ObjectPtr Take(const TraceRun& run);  // one trace, or several as a group; named after the picture
  // Writes all traces and `traced`, unless that is the last of them, and keeps them.
  WriteResult SaveSvgWith(ObjectPtr traced, const TraceRun& run, const CZR_Path& file) const;

 private:
  using Mark = std::pair<CZR_DoubleRect, std::size_t>;  // box and number of anchors, by which a trace is recognised

  std::vector<ObjectPtr> m_traces;
  Mark m_last;
};
