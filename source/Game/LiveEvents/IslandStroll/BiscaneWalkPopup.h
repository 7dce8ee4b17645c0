#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/IslandStroll/BiscaneWalkPopupConfig.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class BiscaneWalkQuestModel;

// Invites to the walk, explains it, and tells how a round has ended. Its green button leads to the walk's island,
// unless the player is already there.
class BiscaneWalkPopup final : public BaseEventPopup<BiscaneWalkPopupConfig> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;

    void LoadBiscaneWalkWorld();
    void UpdateTimerText();

    static void Describe(TypeDescription<BiscaneWalkPopup> type);

protected:
    void Initialize() override;

private:
    BiscaneWalkQuestModel *Walk() const;
    void OnPreLevelSpriteLoaded(const Ref<Sprite> &sprite);

    Ref<SceneObject> basketImageObj;
    Ref<SceneObject> imageMapObj;
    Ref<Image> bgImage;
    Ref<Label> titleText;
    Ref<Label> descriptionText;
    Ref<Label> affirmativeText;
    Ref<Label> timerText;
    Ref<SceneObject> timer;
};

}
