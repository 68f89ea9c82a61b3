// For tests that answer real message boxes by key.
#pragma once

// As if nobody had typed for a while: a message box takes no keys of somebody who is still typing.
void PauseTyping();
