// Limits the time and the memory for reading one page. The limits grow with the size of the file.
#pragma once

#include <algorithm>
#include <functional>

namespace pdf {

class Budget {
 public:
  enum class End { None, Limit, Cancelled };

  Budget(std::size_t fileSize, std::function<bool()> isCancelled)
      : m_isCancelled(std::move(isCancelled)),
        m_freeBytes(std::min(kLeastBytes + kBytesPerByte * fileSize, kMostBytes)),
        m_freeSteps(m_freeBytes / 4) {}

  // False: reading must end. A step is about the work for one byte of content.
  bool Spend(std::size_t steps) {
    m_unasked += steps;
    if (m_unasked > kStepsUnasked) {
      m_unasked = 0;
      if (m_isCancelled && m_isCancelled()) m_end = End::Cancelled;
    }
    return Take(m_freeSteps, steps);
  }
  bool Hold(std::size_t bytes) { return Take(m_freeBytes, bytes); }  // these bytes are needed until reading ends

  std::size_t GetFreeBytes() const { return m_freeBytes; }
  End GetEnd() const { return m_end; }

 private:
  static constexpr std::size_t kLeastBytes = 400 << 20, kBytesPerByte = 200, kMostBytes = 4000ul << 20;
  static constexpr std::size_t kStepsUnasked = 1 << 14;

  bool Take(std::size_t& free, std::size_t amount) {
    if (amount > free && m_end == End::None) m_end = End::Limit;
    free -= std::min(free, amount);
    return m_end == End::None;
  }

  std::function<bool()> m_isCancelled;
  std::size_t m_freeBytes, m_freeSteps, m_unasked = kStepsUnasked;
  End m_end = End::None;
};

}  // namespace pdf
