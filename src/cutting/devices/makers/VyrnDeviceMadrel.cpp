#include "cutting/devices/makers/VyrnDeviceMadrel.h"

#include "core/files/VyrnAppFolders.h"
#include "core/text/StrictNumber.h"
#include "cutting/devices/makers/Makers.h"

namespace {

// "BLE.txt" has the bytes of a chunk and the milliseconds after it: "40;30;".
void ReadPace(WritePolicy::Pace& pace) {
  const Bytes file =
      CZR_Path().SetInFolder("BLE.txt", GetAppFolders()[AppFolder::Data]).ReadWholeFile().value_or(Bytes());
  const std::vector<CZR_String> fields = CZR_String(ZR_AsText(file)).Split(";");
  if (fields.size() < 2) return;
  const double chunk = ZR_ReadStrictNumber(ZR_Trim(fields[0])).value_or(0);
  const double pause = ZR_ReadStrictNumber(ZR_Trim(fields[1])).value_or(0);
  if (chunk < 1 || chunk > 65536 || pause < 1 || pause > 10000) return;
  pace.chunk = std::size_t(chunk);
  pace.pause = pause;
}

}  // namespace

WritePolicy CZR_VyrnDeviceMadrel::GetWritePolicy() const {
  WritePolicy policy = CZR_VyrnDeviceHpgl::GetWritePolicy();
  if (m_settings.portKind != PortKind::BluetoothLE) return policy;
  policy.pace = WritePolicy::Pace{.growth = double(std::max<long>(19 - m_settings.GetTool(0).speed, 0)) / 9};
  ReadPace(*policy.pace);
  return policy;
}

std::vector<Steps> CZR_VyrnDeviceMadrel::Hear(std::string_view question, std::size_t marks,
                                              const CZR_VyrnProgress& progress) {
  return Watching(progress, [&] {
    m_output->Send(question);
    const ToldMarks told = ZR_ReadToldMarks(*m_output, marks);
    if (told.places.empty()) SetError(told.isRefused ? DeviceError::MarksRefused : DeviceError::MarksNotFound);
    return told.places;
  });
}

std::optional<Corners> CZR_VyrnDeviceMadrel::ReadMarks(CZR_VyrnProgress& progress) {
  const std::vector<Steps> places = Hear(m_dialect->marksQuestion, 4, progress);
  if (places.empty()) return std::nullopt;
  return ZR_PlacesOnPage(places, m_mat, m_cutter.MakeFrame(m_mat));
}

const DeviceMaker ZR_MakeMadrelDevice = ZR_MakeDevice<CZR_VyrnDeviceMadrel>;
