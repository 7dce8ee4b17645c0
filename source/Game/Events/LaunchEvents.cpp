#include "Game/Events/LaunchEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void FinishedLoadingTitleScreen::Describe(TypeDescription<FinishedLoadingTitleScreen> type) {}
DESCRIBED_TYPE(FinishedLoadingTitleScreen, "Tarrowby.FinishedLoadingTitleScreen")

}
