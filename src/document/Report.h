// The document as exact text, a line for each page, object and node: for comparing two of them. Only tests do.
#pragma once

#include <string>

class CZR_VyrnDocument;

// The ids of pages and objects differ between two runs.
enum class ReportIds { Shown, Hidden };
std::string ZR_ReportDocument(const CZR_VyrnDocument& document, ReportIds ids = ReportIds::Shown);
