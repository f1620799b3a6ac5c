// Cutters that take moves with the tool up and down. Their strings are a row of Dialects; a class of its own is for
// one that needs more.
#pragma once

#include "cutting/devices/VyrnDevice.h"
#include "cutting/models/Dialects.h"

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
  void SetPointer(bool on, bool takesBladesPlace = false) override;
  void SendTerminator() override;
  std::optional<Steps> DrawCrosshair() override;
  Steps GetPointerShift() const override;
  bool ScansWithJob() const override;
  bool StartMarkScan(const BuiltMarks& marks, CZR_VyrnProgress& progress) override;
  std::optional<Corners> ReadMarks(CZR_VyrnProgress&) override { return m_found; }

 protected:
  using Tool = CZR_VyrnCutterSettingsToolData;
  enum class Purpose { Job, JobAfterMarks, ByHand, Test };

  // What makers change. Here they send what the dialect has, or nothing.
  virtual void SendPassHeader() {}
  virtual void SendInit(Purpose purpose);
  virtual void SendSpeedPressure(const Effort& effort);  // before the first path of each copy, and when it has changed
  virtual void OnAction(CutAction action);               // before each path
  virtual void OnTool(const Tool&) {}                    // before the first path of each tool
  virtual void SendDepth(const Tool&, int /*pass*/, long /*passes*/) {}
  virtual void ShowTo(Steps at) { PenUpTo(at); }  // a line that the pointer shows: nothing may be cut
  virtual void SendPassTrailer(bool /*hadMarkTiles*/) {}
  virtual bool CutsMarkTiles() const { return true; }  // false: the cutter steps through the segments by itself
  virtual void SendMarkDistances(const BuiltMarks& marks, Steps distances);
  // Comes after SendMarkDistances, where the cutter answers.
  virtual bool FindMarks(const BuiltMarks&, CZR_VyrnProgress&) { return true; }
  // True: what lies before that mark is below 0.
  virtual bool CountsFromFirstMark() const;
  virtual void EndMarkTile(const MarkTile& tile);
  virtual void ComputeFeed(CZR_VyrnProgress& progress);  // after each sheet: feeds it as the settings' AfterCut says

  WritePolicy GetWritePolicy() const override;
  Steps PlaceForRegMarks(const BuiltMarks& marks, const CutFrame& frame) const override;
  void OnPortOpened() override;

  void PenUpTo(Steps at);
  void PenDownTo(Steps at, bool evenInPlace = false);
  Steps GetAdvanced() const;  // beyond all that was cut
  const Tool& GetFirstTool() const { return m_job ? m_job->GetFirstTool() : m_settings.GetTool(0); }
  const BuiltMarks* GetMarks() const { return m_job ? m_job->request.marks : nullptr; }  // that the job follows
  bool IsSaved() const { return m_job && m_job->request.file; }                          // in place of being sent
  bool Begin();  // begins a job for moves by hand, unless there is one. False: there is no line
  bool EndTest(bool endsPage = true);
  // "TB99" to "TB99": the cutter finds L marks by itself. The last command but one has their distances.
  std::string MakeTb99Block(const char* scan, Steps apart, const char* end) const;

  const Dialect* m_dialect = nullptr;  // while the port is open
  Steps m_toolOffset;                  // from the head; none at the start of a job
  Steps m_farthest;                    // the largest x and y of all moves on this sheet
  std::optional<Corners> m_found;      // by the last search, where that tells the places, too
  bool m_isLastSheet = true;

 private:
  class Walk;

  void Write(const Dialect::Form& form, Steps at);
  Steps GetRoomForSwing() const;
  void CutSheets(const PreparedJob& job, CZR_VyrnProgress& progress);
  bool ScanRegMarks(const BuiltMarks& marks, const MarkTile* tile, CZR_VyrnProgress& progress);
  std::vector<MarkTile> MakeMarkTiles(const BuiltMarks* marks) const;
  bool EndCut(CZR_VyrnProgress& progress);
  bool LiftTool();  // false: the cutter takes nothing more

  bool m_hasBegun = false, m_allowsNegative = false;
  bool m_isDown = false;
  bool m_hasMoved = false;  // since the init
  CutAction m_action = CutAction::Cut;
  const PreparedJob* m_job = nullptr;  // null but while a job is being sent
};
