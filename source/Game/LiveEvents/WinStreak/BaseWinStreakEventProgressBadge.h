#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"

#include "Engine/UI/Screens/CanvasView.h"

namespace Tarrowby {

// The badge for wins in a row. Shows how long the streak would be after the next win.
class BaseWinStreakEventProgressBadge : public BaseEventProgressBadge {
public:
    void Refresh() override;

    static void Describe(TypeDescription<BaseWinStreakEventProgressBadge> type);

protected:
    void OnStart() override;
    bool CanShowLoseProgress(Norvex::IEventModel &model) override;

private:
    // Both may be null.
    Ref<Norvex::CanvasView> boostersView;
    Ref<Label> progressText;
};

}
