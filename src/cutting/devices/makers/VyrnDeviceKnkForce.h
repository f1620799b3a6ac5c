// The KNK Force: two holders, depths in place of forces, and a camera. Its settings are told and asked for by name.
#pragma once

#include "cutting/devices/Replies.h"
#include "cutting/devices/VyrnDeviceHpgl.h"

class CZR_VyrnDeviceKnkForce : public CZR_VyrnDeviceHpgl {
 public:
  using CZR_VyrnDeviceHpgl::CZR_VyrnDeviceHpgl;

  void BeginJob() override;
  void Jog(JogDirection direction, JogStep step) override;
  bool QueryPosition() override;

  // For its own dialogs, between Connect and Close.
  void SelectTool(long slot) { Say(ZR_FormatText("tool=%d;", slot)); }
  void MoveUpTo(Steps at) {  // 0, 0: the tool is only lifted
    Say(at == Steps{} ? "UP;" : ZR_FormatText("U %d,%d;", at.x, at.y));
    if (at != Steps{}) m_head = at;  // jogs go on from there
  }
  // Lowers the tool onto the material, with a plunge speed of 20.
  void SendSurfaceDepth() { Say(ZR_FormatText("ps=20;DP %d;", m_settings.toolSurfaceHeight)); }
  void EyeMoveTo(Steps at) {
    Begin();
    Say(ZR_FormatText("EYE_AT %d,%d;", at.x, at.y));
  }
  void EyeOn() { Say("eye_size=130;EYE;"); }  // takes a picture, as large as it has always been
  long GetEyeProgress();                      // percent of the picture
  CZR_String GetEyePictureAddress() const;    // a JPEG, once that is 100

 private:
  void Say(std::string_view text) {
    if (m_output) m_output->Send(text);
  }
  std::optional<long> Ask(Replies& replies, std::string_view name);
  std::optional<Point> Detect(Replies& replies, Point expected, int mark);

  void OnConnected() override { Say("LED 255, 255, 255;"); }
  void SendPassHeader() override { m_toolText.clear(); }
  void OnTool(const Tool& tool) override;
  void SendDepth(const Tool& tool, int pass, long passes) override;
  bool ScansWithJob() const override { return false; }
  bool FindMarks(const BuiltMarks& marks, CZR_VyrnProgress& progress) override;
  void ComputeFeed(CZR_VyrnProgress&) override;

  std::string m_toolText;  // the tool's commands, as they were last sent
};
