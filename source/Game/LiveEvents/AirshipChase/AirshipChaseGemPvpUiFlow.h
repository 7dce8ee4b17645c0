#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// The race of the airships: its start, or how it stands.
class AirshipChaseGemPvpUiFlow final : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    // For the start popup, before it closes. It may also have come without this flow.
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
