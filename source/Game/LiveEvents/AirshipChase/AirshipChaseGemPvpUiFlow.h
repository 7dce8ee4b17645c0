#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// The race of the airships: its start, or how it stands.
class AirshipChaseGemPvpUiFlow final : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    // For the start popup, before it closes.
    void AddProgressPopupUiFlow() { EnqueueCopyOf(progressPopupConfig); }

    static void Describe(TypeDescription<AirshipChaseGemPvpUiFlow> type);

protected:
    void CreateQueue() override;

private:
    PopupTemplate startPopupConfig;
    PopupTemplate progressPopupConfig;
};

}
