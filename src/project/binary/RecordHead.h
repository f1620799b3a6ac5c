// The head of all binary records of objects, and the size of the em, which they share.
#pragma once

#include "project/binary/PathBlock.h"

class CZR_VyrnObject;

inline constexpr int kDeepestRecord = 200;

struct RecordHead {
  CZR_String name;
  RecordOffsets offsets;
};

RecordOffsets ZR_WriteRecordHead(const CZR_VyrnObject& object, std::uint32_t key, CZR_BitStreamLittleEndian& stream);
RecordHead ZR_ReadRecordHead(std::uint32_t key, CZR_BitReaderLittleEndian& reader);

void ZR_WriteEmSize(const CZR_VyrnObject& object, const RecordOffsets& offsets, CZR_BitStreamLittleEndian& stream);
std::optional<Point> ZR_ReadEmSize(const RecordOffsets& offsets,
                                   CZR_BitReaderLittleEndian& reader);  // none: no numbers
void ZR_SetEmSize(CZR_VyrnObject& object, Point size);
