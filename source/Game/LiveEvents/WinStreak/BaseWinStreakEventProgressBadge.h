#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"

#include "Engine/UI/Screens/CanvasView.h"

namespace Tarrowby {

// Of wins in a row: shows the number that the next win has.
class BaseWinStreakEventProgressBadge : public BaseEventProgressBadge {
public:
    void Refresh() override;

    static void Describe(TypeDescription<BaseWinStreakEventProgressBadge> type);

protected:
    void OnStart() override;
    bool CanShowLoseProgress(Norvex::IEventModel &model) override;

private:
    // Both may be none.
    Ref<Norvex::CanvasView> boostersView;
    Ref<Label> progressText;
};

}
