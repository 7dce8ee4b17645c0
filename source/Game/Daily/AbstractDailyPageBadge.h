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

    // It has a place on the page now.
    virtual bool ShouldActivate() const = 0;
    // The page comes into view, and is left.
    virtual void Setup();
    virtual void Cleanup();
    virtual void RefreshDisplay() = 0;

    static void Describe(TypeDescription<AbstractDailyPageBadge> type);

protected:
    void SetBadgeCompleted(bool completed);
    // When it closes, the badge looks again.
    void Open(const std::shared_ptr<Norvex::PopupConfig> &popup);

private:
    Routine OpenOnceFresh(std::shared_ptr<Norvex::PopupConfig> popup);
    Routine opening;

    // Both or none.
    Ref<SceneObject> checkBox;
    Ref<RectTransform> titleTextTransform;
    Ref<SceneObject> actionAvailableElement;
    Ref<SceneObject> actionCompletedElement, actionCompletedCheckmark;
    // Shown from a tap until something opens.
    Ref<SceneObject> answering;
};

}
