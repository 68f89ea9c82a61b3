// The numbers of menus; those of whole menu bars are also those of their shortcuts.
#pragma once

namespace menus {

constexpr unsigned kPainter = 3000;
constexpr unsigned kGroupBand = 3026;
constexpr unsigned kBand = 3027;
constexpr unsigned kControl = 3107;
constexpr unsigned kWholeGraph = 3110;
constexpr unsigned kDetail = 3114;
constexpr unsigned kObject = 3115;
constexpr unsigned kLabel = 3116;
constexpr unsigned kReportPainter = 3117;
constexpr unsigned kRichTextDetail = 3127;
constexpr unsigned kRichTextHeader = 3128;
constexpr unsigned kRichTextFooter = 3129;
constexpr unsigned kNestedReport = 3138;
constexpr unsigned kCrosstab = 3144;
constexpr unsigned kComposite = 3145;
constexpr unsigned kOle = 3148;
constexpr unsigned kWholeOle = 3150;
constexpr unsigned kGrid = 3154;
constexpr unsigned kSelectedColumns = 3182;
constexpr unsigned kData = 3183;
constexpr unsigned kColumns = 3185;
constexpr unsigned kEnteredData = 3186;
constexpr unsigned kProcedureColumns = 3187;
constexpr unsigned kPicture = 3189;
constexpr unsigned kRootElement = 3190;
constexpr unsigned kTemplateContent = 3191;
constexpr unsigned kElement = 3192;
constexpr unsigned kTemplate = 3193;
constexpr unsigned kXmlDeclaration = 3194;
constexpr unsigned kDocumentType = 3195;
constexpr unsigned kStoredTemplate = 3196;
constexpr unsigned kRun = 5000;
constexpr unsigned kRunReport = 5027;
constexpr unsigned kViewer = 5030;
constexpr unsigned kRunRichText = 5035;
constexpr unsigned kRunRichTextReport = 5038;
constexpr unsigned kPreview = 5050;
constexpr unsigned kReadOnlyPreview = 5051;

}  // namespace menus
