// Writes and reads trees of objects as bytes: outlines, matrices, paints and pictures. Effects are written as their
// results, and texts as their letters' outlines. Gradients, pens and the properties of layers are lost. The
// program itself keeps nothing in this form yet. Offsets in the bytes differ each time, so that other programs cannot
// simply take the outlines. `key` is any number; who reads the bytes needs the same one.
#pragma once

#include "core/io/BitReaderLittleEndian.h"
#include "core/io/BitStreamLittleEndian.h"
#include "document/objects/ObjectFlags.h"
#include "document/objects/ObjectPtr.h"

// False, and nothing is written: it does not fit the record, or a picture's file cannot be read.
bool ZR_WriteBinary(const CZR_VyrnObject& object, CZR_BitStreamLittleEndian& stream, std::uint32_t key);
// Null: short, damaged, or another key. The objects are on no page, and have new ids.
// On the main thread, for the user's dash patterns. `top`: the kind of the first object, which the
// bytes do not tell.
ObjectPtr ZR_ReadBinary(CZR_BitReaderLittleEndian& reader, std::uint32_t key, ObjectKind top);

// An older form, which has only names and outlines. Its reader multiplies the outlines by the em size of the first
// object (RecordHead.h).
bool ZR_WriteLegacyObjectTree(const CZR_VyrnObject& object, CZR_BitStreamLittleEndian& stream, std::uint32_t key);
ObjectPtr ZR_ReadBinaryV1(CZR_BitReaderLittleEndian& reader, std::uint32_t key);
// Another old form: the outline of one shape, without a key.
ObjectPtr ZR_ReadPlainShapeRecord(CZR_BitReaderLittleEndian& reader);
