#pragma once

#include "Engine/Services/IGameEvent.h"

namespace Tarrowby {

// The title screen can be seen and used.
struct FinishedLoadingTitleScreen : Norvex::ContextlessEvent {};
// The player wants to play.
struct TitlePlayButtonClicked : Norvex::ContextlessEvent {};

}
