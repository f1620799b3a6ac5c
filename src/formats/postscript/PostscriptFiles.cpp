/*
 * Decodes the data that a PostScript program reads through filters, all at once when they are
 * first asked for. GetUnread goes down the chain of sources by recursion, gives what the source
 * holds to the decoder, and keeps the result as the file's own unread text. The decoder reports
 * how many bytes it used, and the source moves on by that many. At the bottom of a chain may be
 * the running program, which then continues behind the data.
 */
#include "formats/postscript/PostscriptFiles.h"

#include "formats/postscript/Filters.h"
#include "formats/postscript/PostscriptVM_Tokenizer.h"
#include "raster/codecs/JpegSamples.h"

namespace postscript {

using VM = CZR_PostscriptVM;

namespace {

// The part ends behind mark number `endCount`, and with 0 before the first one; without a mark, after so many bytes.
Unpacked TakeSubFile(const File& file, std::string_view data) {
  // `taken` may be more than there is; GetUnread cuts it to the size of the data.
  if (file.endMark.empty())
    return {.bytes = std::string(data.substr(0, file.endCount)), .isWhole = true, .taken = file.endCount};
  std::size_t at = data.find(file.endMark);
  for (std::size_t i = 1; i < file.endCount && at != data.npos; ++i) at = data.find(file.endMark, at + 1);
  // In "aEbEc" with the mark "E", a count of 2 gives "aEbE" and takes 4 bytes. A count of 0 gives
  // "a" but takes 2, as the mark is used up too.
  const std::size_t end = at == data.npos ? data.size() : at + file.endMark.size();
  return {.bytes = std::string(data.substr(0, file.endCount ? end : at)), .isWhole = at != data.npos, .taken = end};
}

// Takes digits up to their end mark: ">" of hexadecimal ones, "~>" of those to the base of 85.
Unpacked TakeText(std::string_view data, char end, std::optional<std::string> (*decode)(std::string_view)) {
  const std::size_t at = data.find(end);
  const std::size_t last = end == '~' ? data.find('>', at) : at;
  return {.bytes = decode(data.substr(0, at)).value_or(""),
          .isWhole = last != data.npos,
          .taken = last == data.npos ? data.size() : last + 1};
}

Unpacked TakeJpeg(std::string_view data) {
  const std::size_t end = ZR_FindJpegEnd({reinterpret_cast<const std::uint8_t*>(data.data()), data.size()});
  const std::optional<JpegSamples> read = ZR_ReadJpegSamples(ZR_AsBytes(data.substr(0, end)));
  // A picture that cannot be read gives no bytes, yet the source still moves behind it.
  return {.bytes = read ? std::string(ZR_AsText(read->samples)) : std::string(), .isWhole = true, .taken = end};
}

Unpacked Decode(VM& vm, const File& file, std::string_view data) {
  const std::size_t most = vm.GetFreeBytes() / 4;
  const auto spend = [&vm](std::size_t bytes) { return vm.Spend(1 + bytes / 16); };
  if (file.filter == "ASCII85Decode") return TakeText(data, '~', ZR_DecodeAscii85Text);
  if (file.filter == "ASCIIHexDecode") return TakeText(data, '>', ZR_DecodeHexText);
  if (file.filter == "FlateDecode") return ZR_Inflate(data, most, spend);
  if (file.filter == "LZWDecode") return ZR_DecodeLzw(data, true, most, spend);
  if (file.filter == "SubFileDecode") return TakeSubFile(file, data);
  if (file.filter == "DCTDecode") return TakeJpeg(data);
  if (file.filter == "RunLengthDecode") {
    const std::size_t end = ZR_FindRunLengthEnd(data);
    return {.bytes = ZR_DecodeRunLength(data.substr(0, end), most).value_or(""), .isWhole = true, .taken = end};
  }
  return {.taken = file.filter == "ReusableStreamDecode" ? 0 : data.size()};
}

// The program that is running, or the data in it that are set apart.
std::string_view GetProgram(const VM& vm) {
  return vm.inlineData ? vm.inlineData->unread : vm.input ? vm.input->GetRest() : std::string_view();
}

void Pass(VM& vm, File& file, std::size_t count) {
  // This must take from the same place that GetProgram reads: a file that is the program does not
  // use its own `unread`.
  if (!file.isProgram) return file.unread.remove_prefix(count);
  if (vm.inlineData)
    vm.inlineData->unread.remove_prefix(count);
  else
    vm.input->Pass(count);
}

}  // namespace

std::string_view GetUnread(VM& vm, File& file) {
  if (file.isProgram) return GetProgram(vm);
  // The source is detached before the recursion, so data are decoded once, and a chain that leads
  // back to this file ends here.
  File* const source = std::exchange(file.source, nullptr);
  if (!source) return file.unread;
  const std::string_view data = GetUnread(vm, *source);
  if (!vm.Afford(data.size(), 2) || !vm.Spend(data.size() / 64)) return {};
  Unpacked decoded = Decode(vm, file, data);
  // The program's file is cut off.
  if (!decoded.isWhole && source->isProgram && decoded.taken == data.size()) vm.Fail(Error::Syntax);
  Pass(vm, *source, std::min(decoded.taken, data.size()));
  // The VM keeps the decoded bytes; `unread` is only a view of them.
  file.unread = vm.NewString(std::move(decoded.bytes)).GetString();
  return file.unread;
}

std::string_view TakeBytes(VM& vm, File& file, std::size_t most) {
  const std::string_view bytes = GetUnread(vm, file).substr(0, most);
  // With no program running, `vm.input` is null and the text is empty; the check keeps Pass from
  // using that pointer.
  if (!bytes.empty()) Pass(vm, file, bytes.size());
  return bytes;
}

}  // namespace postscript
