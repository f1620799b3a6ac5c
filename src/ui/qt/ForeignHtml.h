// Makes a page that somebody else has written safe for Qt's HTML view: headings, paragraphs, lists, links, pictures,
// bold, italic and plain tables stay. All else becomes text, so that no page keeps the window busy for long.
#pragma once

#include <QString>

QString ZR_TakeForeignHtml(const QString& page);
