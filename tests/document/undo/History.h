// What a document was around each of its edits, to hold undo and redo against.
#pragma once

#include <gtest/gtest.h>

#include "document/Report.h"
#include "document/VyrnDocument.h"
#include "document/undo/UndoManager.h"

inline std::string FirstDifference(const std::string& a, const std::string& b) {
  if (a == b) return "";
  const auto [at, other] = std::mismatch(a.begin(), a.end(), b.begin(), b.end());
  const std::size_t line = a.rfind('\n', at - a.begin() - 1) + 1;
  return a.substr(line, a.find('\n', line) - line) + "\n  is now\n" + b.substr(line, b.find('\n', line) - line);
}

// How many random sequences to try: all of them where ZR_SEQUENCES says so.
inline unsigned CountSequences(unsigned usual) {
  const char* const count = std::getenv("ZR_SEQUENCES");
  return count ? unsigned(std::atoi(count)) : usual;
}

class History {
 public:
  explicit History(CZR_VyrnDocument& document) : m_document(document), m_history(document.GetUndoManager()) {}

  // What makes no step must change nothing.
  template <class Edit>
  void Do(const std::string& name, Edit edit) {
    const CZR_UndoAction_Vyrn* const last = m_history.GetUndoAction();
    std::string before = ZR_ReportDocument(m_document);
    edit();
    if (m_history.GetUndoAction() != last)
      m_steps.push_back({name, std::move(before), ZR_ReportDocument(m_document)});
    else
      EXPECT_TRUE(Same(WithoutCurrent(before), WithoutCurrent(ZR_ReportDocument(m_document)))) << name;
  }

  void UndoAndRedoAll() {
    for (auto step = m_steps.rbegin(); step != m_steps.rend(); ++step) {
      ASSERT_TRUE(m_history.Undo());
      ASSERT_TRUE(Same(step->before, ZR_ReportDocument(m_document))) << "undoing " << step->name;
    }
    for (const Step& step : m_steps) {
      ASSERT_TRUE(m_history.Redo());
      ASSERT_TRUE(Same(step.after, ZR_ReportDocument(m_document))) << "redoing " << step.name;
    }
  }

 private:
  struct Step {
    std::string name, before, after;
  };
  static testing::AssertionResult Same(const std::string& was, const std::string& is) {
    return was == is ? testing::AssertionSuccess() : testing::AssertionFailure() << FirstDifference(was, is);
  }
  static std::string WithoutCurrent(std::string report) {  // turning pages is no edit
    if (const std::size_t at = report.find(" current\n"); at != report.npos) report.erase(at, 8);
    return report;
  }

  CZR_VyrnDocument& m_document;
  CZR_UndoManager_Vyrn& m_history;
  std::vector<Step> m_steps;
};
