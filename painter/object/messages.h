// Texts of the painter, by number, with their placeholders filled in.
#pragma once

#include <initializer_list>

#include "painter/object/painter.h"

// Stands over `owner`, or over the design view; answers the pressed button.
int pzvMessageFromId(const PZV_PAINTER& painter, HWND owner, UINT flags, unsigned textId,
                     std::initializer_list<std::string> arguments = {});
std::string pzvFormatFromId(unsigned textId, std::initializer_list<std::string> arguments = {});
// Texts that several places show.
constexpr unsigned PZVTEXT_ARGUMENTSMISSING = 3239;
constexpr unsigned PZVTEXT_PRODUCT = 3602;
constexpr unsigned PZVTEXT_TITLE = 3603;
constexpr unsigned PZVTEXT_REPLACE = 3608;
constexpr unsigned PZVTEXT_NAMENOTVALID = 3619;
constexpr unsigned PZVTEXT_CLIENTNAMENOTEXT = 3637;
constexpr unsigned PZVTEXT_REPORT = 3641;
// "Default", and then the papers that every driver knows, by their codes.
constexpr unsigned PZVTEXT_PAPERS = 3659;
constexpr int PZV_MOSTPAPERS = 41;
constexpr unsigned PZVTEXT_NOEXPRESSION = 3766;
constexpr unsigned PZVTEXT_CANNOTOPENLIBRARY = 3776;
constexpr unsigned PZVTEXT_CHOOSEFILE = 3786;
constexpr unsigned PZVTEXT_UNTITLED = 3964;
// What is told of expressions that a change of the design made invalid.
constexpr unsigned PZVTEXT_INVALIDCOMPUTE = 3620;
constexpr unsigned PZVTEXT_INVALIDFILTER = 3621;
constexpr unsigned PZVTEXT_SORTCHANGED = 3628;
// On the frame's status line.
constexpr unsigned PZVTEXT_READY = 3600;
void pzvStatusMessage(const PZV_PAINTER& painter, unsigned textId);
// Until it ends, the person sees that there is work going on.
class PZV_WORKING {
  public:
    PZV_WORKING(const PZV_PAINTER& painter, unsigned textId);
    ~PZV_WORKING();
    PZV_WORKING(const PZV_WORKING&) = delete;
    PZV_WORKING& operator=(const PZV_WORKING&) = delete;

  private:
    const PZV_PAINTER& painter_;
    HCURSOR cursor_;
};
// What the engine found wrong last, and in which line.
std::string pzvEngineReason();
// That an object can't be opened, and why the engine refuses it.
std::string pzvOpenFailure(std::string_view name);
