// What stands beside texts grows with those of the desktop.
#pragma once

// As many pixels as `usual` takes beside texts of the usual size.
int BesideTexts(int usual);
