// What Graphtec's cutters and Silhouette's share of GP-GL. Their points are written along the feed first.
#pragma once

#include "cutting/devices/VyrnDeviceHpgl.h"

class GpglDevice : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  bool TestCut(CZR_VyrnProgress& progress) override;
  void EndContinuousMove() override { SendMoveKey(0); }
  bool StartMarkScan(const BuiltMarks& marks, CZR_VyrnProgress& progress) override;

 protected:
  static std::string Commands(std::initializer_list<std::string_view> commands);  // each with its end
  static std::string Pair(const char* command, Steps at) { return ZR_FormatText("%s%d,%d", command, at.x, at.y); }
  static std::string SpeedAndForce(const Tool& tool);
  static std::string ForceAndSpeed(const Tool& tool);

  void SendPassHeader() override;
  bool CutsMarkTiles() const override { return false; }
  void SendMoveKey(char key);  // the head runs until the key is 0

  // The offset is an "FC" command, or empty; the corner is that of the area without marks, or empty for all of the mat.
  std::string MakeHeader(const Tool& tool, std::string_view offset, std::string_view corner) const;
  std::string MakeArea(std::string_view corner) const;

 private:
  bool m_hasUnreadReplies = false;
};
