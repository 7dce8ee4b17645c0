#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// The title screen can be seen and used.
struct FinishedLoadingTitleScreen : Norvex::ContextlessEvent {
    static void Describe(TypeDescription<FinishedLoadingTitleScreen> type);
};
// The player wants to play.
struct TitlePlayButtonClicked : Norvex::ContextlessEvent {};

}
