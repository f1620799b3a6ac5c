/*
 * Splits a long list into parts of 256 entries, has each part written into a memory writer of its
 * own, and puts the results together in list order. ZR_WriteInParallel hands the parts to the
 * shared writer through PartsInOrder, while ZR_WriteTexts fills one string per entry and needs no
 * lock, since each index belongs to one part. `write` may run on several threads at once, so
 * whatever it shares between entries must allow that.
 */
#include "core/xml/XmlParts.h"

#include <algorithm>
#include <mutex>
#include <optional>

#include "core/threads/Parallel.h"

namespace {

constexpr std::size_t kPart = 256;  // entries that one thread writes at a time

class PartText : public CZR_XmlWriterMemory {
 public:
  PartText() { Open({.bWriteHeader = false}); }
  std::string Take() { return std::move(m_text); }
};

// Parts go on to the writer in their order. Whichever thread has the next one hands it on, and the others go on writing
// theirs meanwhile.
class PartsInOrder {
 public:
  PartsInOrder(CZR_XmlWriter& writer, std::size_t count) : m_writer(writer), m_parts(count) {}

  void Add(std::size_t part, std::string text) {
    std::unique_lock lock(m_lock);
    m_parts[part] = std::move(text);
    // The thread that is handing on looks at m_next again under the lock before it clears the
    // flag, so a part stored here is not left behind. If part 1 comes before part 0, it waits in
    // m_parts, and whoever hands on part 0 writes both.
    if (m_isHandingOn) return;
    m_isHandingOn = true;
    for (; m_next < m_parts.size() && m_parts[m_next]; ++m_next) {
      const std::string next = *std::exchange(m_parts[m_next], std::nullopt);
      lock.unlock();
      m_writer.WriteText(next);
      lock.lock();
    }
    m_isHandingOn = false;
  }

 private:
  CZR_XmlWriter& m_writer;
  std::mutex m_lock;
  std::vector<std::optional<std::string>> m_parts;
  std::size_t m_next = 0;
  bool m_isHandingOn = false;
};

}  // namespace

void ZR_WriteInParallel(CZR_XmlWriter& writer, std::size_t count, const WriteEntry& write) {
  constexpr std::size_t kAtOnce = 64 * kPart;  // more would be in memory as a whole
  if (count <= kPart) {
    for (std::size_t i = 0; i < count; ++i) write(writer, i);
    return;
  }
  for (std::size_t from = 0; from < count; from += kAtOnce) {
    const std::size_t end = std::min(count, from + kAtOnce);
    // Rounded up: 600 entries make 3 parts, the last with 88.
    const std::size_t parts = (end - from + kPart - 1) / kPart;
    PartsInOrder inOrder(writer, parts);
    ZR_RunInParallel(parts, [&](std::size_t part) {
      PartText text;
      const std::size_t first = from + part * kPart;
      for (std::size_t i = first; i < std::min(end, first + kPart); ++i) write(text, i);
      inOrder.Add(part, text.Take());
    });
  }
}

std::vector<std::string> ZR_WriteTexts(std::size_t count, const WriteEntry& write) {
  std::vector<std::string> texts(count);
  ZR_RunInParallel((count + kPart - 1) / kPart, [&](std::size_t part) {
    CZR_XmlWriterMemory text;
    for (std::size_t i = part * kPart; i < std::min(count, (part + 1) * kPart); ++i) {
      text.Open({.bWriteHeader = false});
      write(text, i);
      texts[i] = text.GetText();
    }
  });
  return texts;
}
