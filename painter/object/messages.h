// Texts of the painter, by number, with their placeholders filled in.
#pragma once

#include <initializer_list>

#include "painter/object/painter.h"

// Shows a message over `owner`, or over the design view; answers the pressed button.
int pzvMessageFromId(const PZV_PAINTER& painter, HWND owner, UINT flags, unsigned textId,
                     std::initializer_list<std::string> arguments = {});
std::string pzvFormatFromId(unsigned textId, std::initializer_list<std::string> arguments = {});
constexpr int PZV_MOSTPAPERS = 41;
// Shows a text on the frame's status line.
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
