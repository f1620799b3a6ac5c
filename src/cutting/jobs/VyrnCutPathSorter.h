// The order in which the paths of a job are cut. It only reads the objects.
#pragma once

#include "cutting/commands/VyrnCommandBuilder.h"
#include "cutting/models/VyrnCutter.h"
#include "document/cut/VyrnCutOrderOptions.h"

struct OrderedPath {
  CutPath path{};
  const CZR_VyrnObject* object = nullptr;
  CutAction action = CutAction::Cut;
  const CZR_VyrnCutMaterialPreset* preset = nullptr;  // the cutter's, for that of the object
  bool isInner = false;                               // of its object, or inside a path that waits for it
};

class CZR_VyrnCutPathSorter {
 public:
  CZR_VyrnCutPathSorter(const DocumentMat& mat, const CZR_VyrnCutter& cutter) : m_mat(mat), m_cutter(cutter) {}

  // With two tools all that is drawn comes first; perforating cuts always come last.
  std::vector<OrderedPath> Sort(std::span<const CZR_VyrnObject* const> objects,
                                const CZR_VyrnCutOrderOptions& options) const;

 private:
  const DocumentMat& m_mat;
  const CZR_VyrnCutter& m_cutter;
};

void ZR_EmitPath(const OrderedPath& path, const CZR_VyrnCutterSettingsToolData& tool, CZR_VyrnCommandBuilder& builder);
