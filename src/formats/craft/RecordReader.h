// The base of readers for files of long records, of which little is used here. Bytes that it skips are other programs'
// settings, or their sense is not known. Its counts can be trusted: the file is long enough for so many things.
#pragma once

#include "core/io/BitReaderLittleEndian.h"
#include "formats/craft/ShapeBuilder.h"

class RecordReader {
 protected:
  RecordReader(std::string_view file, ShapeBuilder& out) : m_in(file), m_out(out) {}

  void SkipBytes(long count) {
    if (count < 0 || !m_in.Skip(count)) m_out.Fail();
  }
  void SkipInts(long count) { SkipBytes(4 * count); }
  void SkipDoubles(long count) { SkipBytes(8 * count); }
  std::size_t ReadCount(std::size_t bytesEach) { return m_out.CheckCount(m_in, m_in.ReadInt32(), bytesEach); }
  // Asked after each record: the end of the file within one is a failure.
  bool GoesOn() {
    if (m_in.Failed()) m_out.Fail();
    return !m_out.HasStopped();
  }

  CZR_BitReaderLittleEndian m_in;
  ShapeBuilder& m_out;
};
