#pragma once

#include "Game/Map/Badges/AbstractBadge.h"

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Frames/Routine.h"

namespace Norvex {
struct PopupConfig;
}

namespace Tarrowby {

// One banner of the map's daily page: something that can be done, or has been done for today.
class AbstractDailyPageBadge : public AbstractBadge {
public:
    // Where the title stands with its check box, and without.
    static constexpr float defaultTitleTextX = 84.0f;
    static constexpr float checkBoxHiddenTitleTextX = 26.2f;

    // Whether the badge has a place on the page now.
    virtual bool ShouldActivate() const = 0;
    // Called when the page comes into view, and when it is left.
    virtual void Setup();
    virtual void Cleanup();
    virtual void RefreshDisplay() = 0;

    static void Describe(TypeDescription<AbstractDailyPageBadge> type);

protected:
    void SetBadgeCompleted(bool completed);
    // The badge is refreshed when the popup closes.
    void Open(const std::shared_ptr<Norvex::PopupConfig> &popup);

private:
    Routine OpenOnceFresh(std::shared_ptr<Norvex::PopupConfig> popup);
    Routine opening;

    // Both are set, or both are null.
    Ref<SceneObject> checkBox;
    Ref<RectTransform> titleTextTransform;
    Ref<SceneObject> actionAvailableElement;
    Ref<SceneObject> actionCompletedElement, actionCompletedCheckmark;
    // Shown after a tap, while the popup waits for the player's latest state.
    Ref<SceneObject> answering;
};

}
