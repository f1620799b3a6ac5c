#include "formats/postscript/VyrnObjectImporterPs.h"

#include "formats/postscript/PostscriptParser.h"

using namespace postscript;

ObjectPtr CZR_VyrnObjectImporterPs::Import(const CZR_Path& path, ImportFlags) {
  m_report = {};
  const std::optional<Bytes> bytes = path.ReadWholeFile();
  return bytes ? ImportData(ZR_AsText(*bytes), path) : nullptr;
}

ObjectPtr CZR_VyrnObjectImporterPs::ImportData(std::string_view file, const CZR_Path& name) {
  const std::optional<Program> program = FindProgram(file);
  if (!program) {
    m_report = {IsPdf(file) ? Text::kIsPdf : Text::kNotPostScript};
    return nullptr;
  }
  if (program->interpretsPdf) {
    m_report = {Text::kIsOfGhostscript};
    return nullptr;
  }
  CZR_PostscriptVM vm(
      program->text.size(), [this] { return IsCancelled(); }, program->languageLevel);
  const bool isWhole = CZR_PostscriptParser(vm, program->text).Run();
  m_report = {.texts = vm.textsLeftOut, .others = vm.othersLeftOut + vm.page.GetLeftOut()};
  if (vm.GetError() == Error::Cancelled) return nullptr;
  ObjectPtr group = vm.page.Finish(name, program->box);
  m_report.AddBesideFrame(vm.page.GetBesideFrame());
  if (!group) m_report.problem = Text::kNothingToImport;
  if (!isWhole) m_report.problem = vm.GetError() == Error::Limit ? Text::kTooComplex : Text::kFileDamaged;
  return group;
}
