#include "project/FileFormats.h"

#include "formats/base/PictureFormats.h"
#include "formats/craft/CraftFormats.h"
#include "formats/pdf/PdfFormats.h"
#include "formats/postscript/PostscriptFormats.h"
#include "formats/svg/SvgFormats.h"
#include "trace/TraceFormats.h"

void ZR_AddFileFormats() {
  ZR_AddPictureFormats();  // first: others may read more of a picture
  ZR_AddSvgFormats();
  ZR_AddPdfFormats();
  ZR_AddPostscriptFormats();
  ZR_AddTraceFormats();
  ZR_AddCraftFormats();
}
