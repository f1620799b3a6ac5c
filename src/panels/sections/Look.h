// The fill and the stroke that objects have in common.
#pragma once

#include "panels/CommonValues.h"

using Look =
    CommonValues<Attributes::FillType, Attributes::FillColor, Attributes::FillAlpha, Attributes::Gradient,
                 Attributes::PatternFill, Attributes::StrokeType, Attributes::StrokeColor, Attributes::StrokeAlpha,
                 Attributes::StrokePen, Attributes::StrokeWidth, Attributes::StrokeCap, Attributes::StrokeJoin,
                 Attributes::StrokeMiter, Attributes::DashPattern>;

// New objects look like those selected last, in all that those agree in. No document counts it as a change.
void ZR_MakeDefaultStyle(std::span<CZR_VyrnObject* const> selected, const Look& look);
