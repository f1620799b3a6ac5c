// Cutters that take moves with the tool up and down. Their strings are a row of Dialects; a class of its own is for
// one that needs more.
#pragma once

#include "cutting/devices/Dialects.h"
#include "cutting/devices/VyrnDevice.h"
#include "cutting/devices/Windows.h"

class CZR_VyrnDeviceHpgl : public CZR_VyrnDevice {
 public:
  explicit CZR_VyrnDeviceHpgl(CZR_VyrnCutter& cutter) : CZR_VyrnDevice(cutter) {}

  bool CutJob(const CutRequest& request, CZR_VyrnProgress& progress) override;  // HpglJob.cpp
  bool TestConnection(CZR_VyrnProgress& progress) override;
  bool AreaTest(const CZR_VyrnDocument& document, const CZR_VyrnCutJobList& jobs, CZR_VyrnProgress& progress) override;

  void BeginJob() override;
  void EndJob(HeadAtEnd head) override;
  void Jog(JogDirection direction, JogStep step) override;
  void MoveTo(Steps at) override;
  void MovePointerTo(Steps at) override;
  void SendTerminator() override;
  std::optional<Steps> DrawCrosshair() override;
  bool StartMarkScan(const BuiltMarks& marks, CZR_VyrnProgress& progress) override;

 protected:
  using Tool = CZR_VyrnCutterSettingsToolData;
  struct Effort {
    long slot = 0, moveSpeed = 0, speed = 0;
    std::optional<long> force{};  // none: the tool stays up
    friend bool operator==(const Effort&, const Effort&) = default;
  };
  enum class Purpose { Job, JobAfterMarks, ByHand, Test };

  // What makers change. All but the first send nothing here.
  virtual void SendInit(Purpose) { m_output->Append(m_dialect->init); }
  virtual void SendSpeedPressure(const Effort&) {}  // before the first path of each copy, and when it has changed
  virtual void OnAction(CutAction) {}               // before each path
  virtual void OnTool(const Tool&) {}               // likewise
  virtual void SendDepth(const Tool&, int /*pass*/, long /*passes*/) {}
  virtual void SetLaser(bool /*on*/) {}           // around each path of the second pass
  virtual void ShowTo(Steps at) { PenUpTo(at); }  // its lines, which must cut nothing
  virtual void SendPassTrailer(bool /*hadMarkTiles*/) {}
  virtual bool ScansWithJob() const;
  virtual bool CutsMarkTiles() const { return true; }  // else it steps through the segments by itself
  virtual void SendMarkDistances(const BuiltMarks& marks, Steps distances);
  virtual void EndMarkTile(const MarkTile& tile);
  virtual void ComputeFeed(CZR_VyrnProgress& progress);  // the end of a job

  WritePolicy GetWritePolicy() const override;
  Steps PlaceForRegMarks(const BuiltMarks& marks, const CutFrame& frame) const override;
  void OnPortOpened() override;

  void PenUpTo(Steps at);
  void PenDownTo(Steps at, bool evenInPlace = false);
  Steps GetAdvanced() const;  // beyond all that was cut
  bool EndTest();

  const Dialect* m_dialect = nullptr;  // while the port is open

 private:
  class Walk;

  void Write(const Dialect::Form& form, Steps at);
  bool Begin();
  bool ScanRegMarks(const BuiltMarks& marks, const MarkTile* tile, CZR_VyrnProgress& progress);
  std::vector<MarkTile> MakeMarkTiles(const BuiltMarks* marks) const;
  bool EndCut(CZR_VyrnProgress& progress);

  bool m_hasBegun = false, m_allowsNegative = false;
  bool m_isDown = false;
  long m_farthest = 0;  // x
};

// "!1:12,34;"
std::optional<Steps> ZR_ParseReply(std::string_view reply);
