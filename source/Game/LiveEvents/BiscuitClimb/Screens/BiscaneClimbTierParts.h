#pragma once

#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
class Label;
}

// Components that show the player's tier on the climb's popups and badges.
namespace Tarrowby {

// Shows the chests of the player's tier.
class BiscaneClimbRewardPile final : public Norvex::BindableModelComponent<IBiscaneClimbQuestModel *> {
public:
    struct TierChests {
        int32_t TierIndex = 0;
        std::vector<Ref<SceneObject>> ChestObjs;

        static void Describe(TypeDescription<TierChests> type);
    };

    void Setup(IBiscaneClimbQuestModel *const &climb) override;
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<BiscaneClimbRewardPile> type);

private:
    static void Show(const TierChests &chests, bool isShown);

    // The chests of the highest tier serve the champions' climb, too.
    std::vector<TierChests> tierChestsArray;
};

// One marker for each tier, of which only the player's is shown. The champions' climb has none.
class BiscaneClimbTierProgress final : public Component {
public:
    void Initialize(const IBiscaneClimbQuestModel &climb);

    static void Describe(TypeDescription<BiscaneClimbTierProgress> type);

private:
    std::vector<Ref<SceneObject>> tierGO;
};

// Marks the player's tier with an animation. Each tier has its own clip, and the last clip is for the champions' climb.
class BiscaneClimbVfxTierSelect final : public Component {
public:
    void Initialize(const IBiscaneClimbQuestModel &climb);
    void Cleanup();

    static void Describe(TypeDescription<BiscaneClimbVfxTierSelect> type);

private:
    Ref<ClipPlayer> tierAnim;
    std::vector<Ref<AnimationClip>> tierAnimation;
    // Whether a text is shown beside the clip, with a red cross over it while the tier is locked.
    bool showXTierObj = false;
    Ref<SceneObject> xTierObj;
    Ref<SceneObject> redXObj;
    Ref<Label> xTierLabel;
    std::string xTierOverrideKey;
};

// Shows all tiers side by side. Hidden during the champions' climb.
class BiscaneClimbTiersRow final : public Norvex::BindableModelComponent<IBiscaneClimbQuestModel *> {
public:
    void Setup(IBiscaneClimbQuestModel *const &climb) override;
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<BiscaneClimbTiersRow> type);

private:
    std::vector<Ref<SceneObject>> tierBgObjs;
    Ref<BiscaneClimbVfxTierSelect> biscaneClimbVfxTierSelect;
    Ref<CanvasGroup> canvasGroup;
};

}
