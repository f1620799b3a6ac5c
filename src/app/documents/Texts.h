// What is said about documents, their pages and their files.
#pragma once

#include "core/text/SharedTexts.h"
#include "core/text/String.h"

namespace Text {
inline constexpr TextId kRevert{1432};
inline constexpr TextId kAskRevert{1433};
inline constexpr TextId kCannotRead{3096};
inline constexpr TextId kRecoverDocuments{3098};
inline constexpr TextId kAskRecover{3099};
inline constexpr TextId kDeletePage{4001};
inline constexpr TextId kDuplicatePage{4520};
inline constexpr TextId kNewPage{4521};
inline constexpr TextId kPageProperties{4522};
inline constexpr TextId kMovePage{14006};
inline constexpr TextId kSaveChanges{10500};
inline constexpr TextId kAskSaveChanges{10501};
inline constexpr TextId kFileIsGone{10503};
inline constexpr TextId kCannotReadProject{10505};
inline constexpr TextId kCannotOpenKind{10506}, kUnpackFirst{10573};
inline constexpr TextId kCannotWriteKind{10508};
inline constexpr TextId kSaving{10520};
inline constexpr TextId kImporting{10521};
inline constexpr TextId kDesignsAreIn{10522};
inline constexpr TextId kRecover{10523};
inline constexpr TextId kDeleteRecovered{10524};
inline constexpr TextId kLater{10525};
inline constexpr TextId kThingsLeftOut{10526}, kNoLongerMirrored{10560};
inline constexpr TextId kOpenAlready{10527};
inline constexpr TextId kExporting{11000};
inline constexpr TextId kNothingToCutInFile{11005};
inline constexpr TextId kNothingSelectedForFile{11006};
inline constexpr TextId kMarksNeedCutter{11008};
inline constexpr TextId kCannotRecover{10530};
inline constexpr TextId kChangedByOthers{10540};
inline constexpr TextId kOverwrite{10541};
inline constexpr TextId kSaveUnderOtherName{10542};
inline constexpr TextId kSaveElsewhere{10583};
inline constexpr TextId kPictureIsLost{10584};
inline constexpr TextId kAskDeleteRecovered{10546};
inline constexpr TextId kRecovering{10547};
inline constexpr TextId kPartsNotRecovered{10548};
inline constexpr TextId kRecoveryHasFailed{10550};
inline constexpr TextId kTryAgain{10551};
inline constexpr TextId kOpenSavedFile{10552};
inline constexpr TextId kOpening{10553};
inline constexpr TextId kAnotherWay{10554};
inline constexpr TextId kWithoutPictures{10555};
inline constexpr TextId kAskAnotherWay{10556};
}  // namespace Text
