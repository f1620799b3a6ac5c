// Of a page in HTML that somebody else has made, Qt is given headings, paragraphs, lists, links, pictures, bold, italic
// and plain tables. All else becomes text, so that no page keeps the window busy for long.
#pragma once

#include <QString>

QString ZR_TakeForeignHtml(const QString& page);
