/*
 * Decides where the super rainbow appears around a level. One component chooses which places get
 * the badge or the glow, one decides whether giving up calls for a warning, and one plays the cake
 * drops before play begins. All three read the same quest model through a cast, and do nothing for
 * the event if it is missing or of another type.
 */
#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/EventKit/Level/IEventPreGameUIFlow.h"
#include "Game/LiveEvents/SuperRainbow/SuperRainbowCakeQuestModel.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

// What the super rainbow's event shows before and in levels.
namespace Tarrowby {

// Provides the event's badge for the popup before a level. While the player's wins keep the event's portal open, also
// provides a glow for all buttons that lead into a level.
class SuperRainbowCakeBindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<SuperRainbowCakeBindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    // The base class's own conditions must hold as well. A location that is not listed gets
    // nothing, so a new button needs its own case here.
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        const auto *cake = dynamic_cast<const SuperRainbowCakeQuestModel *>(EventModel());
        if (!EventBindableObjectComponent::ShouldProvideAssetForManager(manager) || !cake)
            return false;
        using enum BindableObjectLocation;
        switch (manager.Location()) {
        case PRE_LEVEL_BADGE:
            // The badge needs only an active event, because it also shows progress towards a
            // portal that is still closed.
            return cake->IsActive();
        case PLAY_BUTTON_DEFAULT:
        case PLAY_BUTTON_BISCANE_WALK:
        case PLAY_BUTTON_TIER_CHALLENGE:
        case PLAY_BUTTON_RAINBOW_CHALLENGE:
        case CONTINUE_BUTTON_WIN_LEVEL:
        case CONTINUE_BUTTON_WIN_LEVEL_RC:
        case PLAY_BUTTON_MAP_DEFAULT:
        case PLAY_BUTTON_MAP_BISCANE_WALK:
        case PLAY_BUTTON_MAP_TIER_CHALLENGE:
        case DB_KEEP_PLAYING_DEFAULT:
        case DB_KEEP_PLAYING_OPTIONAL_ADS:
        case TIER_CHALLENGE_START:
        case TIER_CHALLENGE_RETRY_FREE:
        case TIER_CHALLENGE_RETRY_PAID:
        case PLAY_BUTTON_SEQUENTIAL_ADS:
            // The buttons glow only for an active portal, so a player who is still collecting wins
            // sees no glow.
            return cake->IsPortalActive();
        default:
            return false;
        }
    }
};
DESCRIBED_TYPE(SuperRainbowCakeBindableAssetsComponent, "Tarrowby.SuperRainbowCakeBindableAssetsComponent")

// Warns that giving up closes the portal.
class SuperRainbowCakeLossAversion final : public AbstractLossAversionEventComponent {
public:
    // Uses the same test as the glow on the buttons and as OnLevelLoad in the model, so the
    // warning appears when the portal is really at stake.
    bool IsEligible() const override {
        const auto *cake = dynamic_cast<const SuperRainbowCakeQuestModel *>(EventModel());
        return cake && cake->IsPortalActive();
    }
    static void Describe(TypeDescription<SuperRainbowCakeLossAversion> type) {
        type.Base<AbstractLossAversionEventComponent>();
    }
};
DESCRIBED_TYPE(SuperRainbowCakeLossAversion, "Tarrowby.SuperRainbowCakeLossAversion")

// Drops the free super rainbows onto the board.
class SuperRainbowCakeQuestPreGameUIFlow final : public AbstractEventPreGameUIFlow, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }

    // Must call onComplete in every case, or the steps that wait for it would not go on. With no
    // model, no permission to drop or no free cakes, it does so at once.
    void Begin(Action onComplete, std::string) override {
        const auto *cake = dynamic_cast<const SuperRainbowCakeQuestModel *>(eventModel);
        const int32_t count = cake && cake->CanShowCakeDrop() ? cake->FreeCakeCount() : 0;
        if (count <= 0)
            return onComplete();
        // Reset before the first effect starts, because a flow can begin more than once and an
        // effect may report back early.
        dropCount = 0;
        // All effects share this callback, and the last one to finish completes the flow. With 3
        // cakes, the first two calls only count and the third calls onComplete.
        const Action onDropped(this, [this, count, onComplete] {
            if (++dropCount == count)
                onComplete();
        });
        for (int32_t i = 0; i < count; ++i)
            Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(
                WendalCanvasEffectType::SUPER_RAINBOW_CAKE_DROP, onDropped);
    }

    static void Describe(TypeDescription<SuperRainbowCakeQuestPreGameUIFlow> type) { type.Base<AbstractUIFlow>(); }

private:
    int32_t Priority() const override { return AbstractEventPreGameUIFlowPriorities::SUPER_RAINBOW_CAKE; }

    // Only borrowed: this class neither creates nor deletes the model. Null until SetEventModel is
    // called.
    Norvex::IEventModel *eventModel = nullptr;
    int32_t dropCount = 0;
};
DESCRIBED_TYPE(SuperRainbowCakeQuestPreGameUIFlow, "Tarrowby.SuperRainbowCakeQuestPreGameUIFlow")

}
