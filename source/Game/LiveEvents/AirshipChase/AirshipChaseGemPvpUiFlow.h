#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// Opens the start or the progress popup of the airships' race.
class AirshipChaseGemPvpUiFlow final : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    // Lets the progress popup follow the start popup, which calls this before it closes. Also works if the start popup
    // was opened without this flow.
    void AddProgressPopupUiFlow();

    static void Describe(TypeDescription<AirshipChaseGemPvpUiFlow> type);

protected:
    void CreateQueue() override;
    void Reset() override;

private:
    PopupTemplate startPopupConfig;
    PopupTemplate progressPopupConfig;

    bool isRunning = false;
};

}
