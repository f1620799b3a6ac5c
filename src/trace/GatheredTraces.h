// The traces of one picture that become one object of the page, or one file.
#pragma once

#include "core/files/WriteResult.h"
#include "trace/TraceRun.h"

class GatheredTraces {
 public:
  bool IsEmpty() const { return m_traces.empty(); }
  // With its part of the picture, if the settings ask for it. False: that cannot be read any more.
  bool Add(ObjectPtr traced, const TraceRun& run);
  ObjectPtr Take(const TraceRun& run);  // several as a group; named after the picture
  // All of them and one more, unless that is the last one again; they stay as they are.
  WriteResult SaveSvgWith(ObjectPtr traced, const TraceRun& run, const CZR_Path& file) const;

 private:
  using Mark = std::pair<CZR_DoubleRect, std::size_t>;  // box and anchors: enough to know a trace again

  std::vector<ObjectPtr> m_traces;
  Mark m_last;
};
