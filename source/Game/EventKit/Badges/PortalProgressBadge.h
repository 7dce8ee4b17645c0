#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The badge of an event in which wins open a portal: it counts the wins until the portal is open. Its image and its
// text may be null.
class PortalProgressBadge : public BaseQuestProgressBadge {
public:
    static void Describe(TypeDescription<PortalProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>().Fields<&PortalProgressBadge::xImage, &PortalProgressBadge::progressText>();
    }

protected:
    bool CanShowContextPreGameSlider(Norvex::IEventModel &model) override { return CanShowWinProgress(model); }

    void ShowWins(bool isAtStake, bool isOpen, int32_t wins, int32_t wanted) const {
        if (xImage)
            xImage->SetActive(isAtStake);
        if (!progressText)
            return;
        progressText->Host()->SetActive(!isOpen);
        // ACHIEVEMENTS is shown after a win, which "wins" already includes. The other contexts add the win that is
        // still to come.
        const int32_t shown = Context() == ProgressBadgeContext::ACHIEVEMENTS ? wins : std::min(wins + 1, wanted);
        progressText->SetText(Format("{0}/{1}", shown, wanted));
    }

private:
    Ref<SceneObject> xImage;
    Ref<Label> progressText;
};

}
