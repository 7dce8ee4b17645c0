#pragma once

#include "Game/Rewards/RewardHolderView.h"
#include "Hostside/Animation/ClipPlayer.h"

// Actions that clips and the event lists of templates can call.
namespace Tarrowby {

// Plays one clip on several objects, one after the other.
class PlayAnimWithDelay final : public Component {
public:
    struct AnimationGroup {
        std::vector<Ref<ClipPlayer>> anims;
        std::string animName;
        // Seconds before the first clip, and after each.
        float startDelay = 0;
        float offsetDelay = 0;

        static void Describe(TypeDescription<AnimationGroup> type);
    };

    // Plays the group with this index; ends at once if there is none. Content starts the routine by this name.
    Routine playAnimsCO(int32_t index);

    static void Describe(TypeDescription<PlayAnimWithDelay> type);

private:
    void StartGroup(int32_t index) { StartRoutine(playAnimsCO(index)); }

    std::vector<AnimationGroup> animGroups;
};

class AnimEventEnable final : public Component {
public:
    void EnableObject() { Switch(true); }
    void DisableObject() { Switch(false); }

    static void Describe(TypeDescription<AnimEventEnable> type);

private:
    void Switch(bool isOn);

    Ref<SceneObject> enabledObject;
};

class RewardSetup final : public Component {
public:
    // Shows the data in the reward view with this index, if there is one.
    void SetRewardValues(int32_t index, const RewardHolderView::ViewData &viewData);

    static void Describe(TypeDescription<RewardSetup> type);

private:
    std::vector<Ref<RewardHolderView>> rewardViewHolders;
};

}
