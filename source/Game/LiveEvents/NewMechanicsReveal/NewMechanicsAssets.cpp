/*
 * Gathers the sprites, templates and material of the portal event into one batch, and ties their
 * loading to the event's pre-warming. The constructor pairs each reference with the member that
 * its asset goes into. The pre-warm step asks the event to load its assets and hands it the action
 * to call when done. A validator checks that the event has a valid behavior for its open portal.
 */
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"

#include "Game/EventKit/Components/FeaturePreWarmer.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The callback keeps a reference to the place and writes to it when the asset arrives. The place
// must therefore stay at the same address until then, so this object must not be moved or
// destroyed while callbacks are pending.
template <typename T>
void NewMechanicsAssets::Queue(const WeakReference &reference, Ref<T> &place) {
    batchAssetLoader.AddWeakReferenceWithCallback<T>(
        reference, {&batchAssetLoader, [&place](const Ref<T> &asset) { place = asset; }});
}

NewMechanicsAssets::NewMechanicsAssets(const NewMechanicsRevealOpenPortalBehavior::AssetReferences &references) {
    // Queueing alone does not fill these members. Each one stays unset until its callback has run.
    Queue(references.openPortalBadgeSpriteReference, OpenPortalBadgeSprite);
    Queue(references.openPortalInGameKeepOpenSpriteReference, OpenPortalInGameKeepOpenSprite);
    Queue(references.openPortalWelcomeScreenCarouselSpriteReference, OpenPortalWelcomeScreenCarouselSprite);
    Queue(references.openPortalWelcomeScreenItemSpriteReference, OpenPortalWelcomeScreenItemSprite);
    Queue(references.inGameProgressPortalPortalOpenSpriteReference, InGameProgressPortalPortalOpenSprite);
    Queue(references.inGameProgressPortalPortalClosedSpriteReference, InGameProgressPortalPortalClosedSprite);
    Queue(references.closedPortalInfoPopupContentSubTemplateReference, ClosedPortalInfoPopupContentSubTemplate);
    Queue(references.openPortalInfoPopupContentSubTemplateReference, OpenPortalInfoPopupContentSubTemplate);
    Queue(references.mapOpenPortalOverlayVfxTemplateReference, MapOpenPortalOverlayVfxTemplate);
    Queue(references.inGameOpenPortalOverlayVfxTemplateReference, InGameOpenPortalOverlayVfxTemplate);
    Queue(references.mapPlayButtonVfxTemplateReference, MapPlayButtonVfxTemplate);
    Queue(references.preLevelPlayButtonVfxTemplateReference, PreLevelPlayButtonVfxTemplate);
    Queue(references.closedPortalWelcomeScreenCarouselSpriteReference, ClosedPortalWelcomeScreenCarouselSprite);
    Queue(references.closedPortalWelcomeScreenItemSpriteReference, ClosedPortalWelcomeScreenItemSprite);
    Queue(references.startPopupMainSpriteReference, StartPopupMainSprite);
    Queue(references.closedPortalProgressPopupSmallRewardIconSpriteReference,
          ClosedPortalProgressPopupSmallRewardIconSprite);
    Queue(references.closedPortalEndPopupMainSpriteReference, ClosedPortalEndPopupMainSprite);
    Queue(references.openPortalEndPopupMainSpriteReference, OpenPortalEndPopupMainSprite);
    Queue(references.progressPopupPlayButtonVfxTemplateReference, ProgressPopupPlayButtonVfxTemplate);
    Queue(references.progressPopupContinueButtonVfxTemplateReference, ProgressPopupContinueButtonVfxTemplate);
    Queue(references.portalSmallAdTemplateReference, PortalSmallAdTemplate);
    Queue(references.portalTierChallengeTemplateReference, PortalTierChallengeTemplate);
    Queue(references.outerSwirlMaterialReference, OuterSwirlMaterial);

    // Empty references are dropped first, so that the final count is known before any sprite is
    // queued. From the references A, empty, B come two sprites with the indices 0 and 1, so B's
    // index here differs from its index in the source list.
    std::vector<WeakReference> rewards;
    for (const auto &reward : references.openPortalProgressScreenMainSpriteReferences)
        if (!reward.spriteReference.IsEmpty())
            rewards.push_back(reward.spriteReference);
    // The vector gets its full size before the loop, because Queue keeps a reference to each
    // element. Growing it afterwards could move the elements and leave the callbacks writing to
    // freed memory.
    OpenPortalProgressScreenMainSprites.resize(rewards.size());
    for (size_t i = 0; i < rewards.size(); ++i)
        Queue(rewards[i], OpenPortalProgressScreenMainSprites[i]);
}

class NewMechanicsRevealLoadAssetsPreWarmStep final : public ScriptablePreWarmStep {
public:
    void Initialize(IEventModel *eventModel) override {
        // Casting to a reference throws std::bad_cast if the step is attached to another type of
        // event. A pointer cast would give null and fail only later, in PreWarm.
        portal = &dynamic_cast<NewMechanicsRevealQuestModel &>(*eventModel);
    }
    // Needs Initialize to have run, as portal is null until then. The action is passed on, not
    // called here, so that LoadAssets decides when this step is finished.
    void PreWarm(Action done) override { portal->LoadAssets(done); }

    static void Describe(TypeDescription<NewMechanicsRevealLoadAssetsPreWarmStep> type) {
        type.Base<ScriptablePreWarmStep>();
    }

private:
    NewMechanicsRevealQuestModel *portal = nullptr;
};
DESCRIBED_TYPE(NewMechanicsRevealLoadAssetsPreWarmStep, "Tarrowby.NewMechanicsRevealLoadAssetsPreWarmStep")

RULE_VALIDATOR(NewMechanicsRevealValidBehaviorPreWarmValidator, EventModelRule, NewMechanicsRevealQuestModel &portal) {
    // The asset references are defined as part of the open portal behavior, so the loading above
    // depends on it.
    return portal.HasValidOpenPortalBehavior();
}

}
