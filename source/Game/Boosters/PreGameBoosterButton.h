#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class IBooster;

// One of the boosters that the player can take into the next level. Each tap takes one more, and after the last one
// none; without any left it leads to the store.
class PreGameBoosterButton final : public Component {
public:
    // With nothing chosen yet.
    void Setup(const std::string &pgbBoosterName, Sprite *picture, int32_t maxUses);
    void Disable() { Host()->SetActive(false); }

    void OnClicked();
    int32_t SelectedTotal() const { return selectedTotal; }

    static void Describe(TypeDescription<PreGameBoosterButton> type);

private:
    // Not every level allows each booster.
    bool IsBoosterLocked() const;
    int32_t GetBoosterQuantity() const;
    void SetToggleState(int32_t numSelected);

    Ref<Button> boosterButton;
    Ref<Image> backgroundImage;
    Ref<Sprite> defaultSprite;
    Ref<Sprite> selectedSprite;
    Ref<Sprite> lockedSprite;
    Ref<Image> boosterImage;
    Ref<SceneObject> lockedIcon;
    // How many the player has.
    Ref<SceneObject> itemCount;
    Ref<Label> itemCountText;
    // In place of the number when there is none left.
    Ref<SceneObject> plusObj;
    // How many are chosen, or a plain mark where there can be only one.
    Ref<SceneObject> multiuseBar;
    Ref<Label> multiUseNumber;
    Ref<SceneObject> checkMark;
    // How it answers a tap when there is none left.
    EventList onNoneLeft;

    std::string boosterName;
    int32_t maximumMultiUseBooster = 1;
    int32_t selectedTotal = 0;
};

}
