// The order in which the paths of a job are cut. It only reads the objects.
#pragma once

#include "cutting/commands/VyrnCommandBuilder.h"
#include "cutting/models/VyrnCutter.h"
#include "document/cut/VyrnCutOrderOptions.h"

struct CZR_VyrnCutJob;

struct OrderedPath {
  CutPath path{};
  const CZR_VyrnObject* object = nullptr;
  CutAction action = CutAction::Cut;
  bool isInner = false;  // it is an inner path of its object, or lies in a path that is cut later
  bool isDash = false;   // an end looks at another one across a gap, which an overcut at both ends would close
};

class CZR_VyrnCutPathSorter {
 public:
  using Test = std::function<bool(const CZR_VyrnObject&)>;

  // The test tells what else is scored, beside objects that are set to "Score": a laser goes by its pens.
  CZR_VyrnCutPathSorter(const DocumentMat& mat, const CZR_VyrnCutter& cutter, Test scores = {})
      : m_mat(mat), m_cutter(cutter), m_scores(std::move(scores)) {}

  // With two tools all that is drawn comes first. Then, unless the user has the layers' order, what is scored and
  // creased, while the piece still hangs in its sheet. Perforating cuts always come last.
  // Opened: see CZR_VyrnCutJob.
  std::vector<OrderedPath> Sort(std::span<const CZR_VyrnObject* const> objects, const CZR_VyrnCutOrderOptions& options,
                                std::span<const std::vector<Point>> opened = {}) const;

 private:
  const DocumentMat& m_mat;
  const CZR_VyrnCutter& m_cutter;
  const Test m_scores;
};

// Gives that test for a job with two tools: what goes to a tool that draws is scored, though it may be set to be cut.
// These are folds, and the tool is a scoring tip.
CZR_VyrnCutPathSorter::Test ZR_FindScoredLines(const CZR_VyrnCutJob& job);

void ZR_EmitPath(const OrderedPath& path, const CZR_VyrnCutterSettingsToolData& tool, CZR_VyrnCommandBuilder& builder);
