// The arrows that show how a mat goes into the cutter, and the marks of the corner where it begins.
#pragma once

struct MatParts;
struct MatScene;
class CZR_DrawContext;

void ZR_DrawMatMarks(CZR_DrawContext& context, const MatScene& scene, const MatParts& at);
