#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Text/TextUpdater.h"
#include "Foundation/Asset.h"
#include "Hostside/Frames/Routine.h"

namespace Hostside {
class AnimationClip;
class CanvasGroup;
class ClipPlayer;
class Image;
class RectTransform;
}
namespace Norvex {
class SoundDefinition;
class TweenedValueModel;
class WorldSpaceTweener;
}

namespace Tarrowby {

// A label with a number of tickets, which can count up to a new number.
class PrizeShopTicket final : public Norvex::LabelTextUpdater {
public:
    // Shows the amount at once.
    void SetAmount(int32_t amount);
    void AddAmount(int32_t amount);
    void SetText(const std::string &text) { UpdateText(text); }

    static void Describe(TypeDescription<PrizeShopTicket> type);

protected:
    std::string BuildString(Norvex::Observable &observable) const override;

private:
    Norvex::TweenedValueModel &Counter();

    bool animates = false;
    // In seconds.
    float animationDuration = 1;
    std::shared_ptr<Norvex::TweenedValueModel> ticketCounter;
};

// Tickets that come to the player. Its clips let them fly to the shop's count, one by one.
class PrizeShopTicketAnimation final : public Norvex::AbstractBindableComponent {
public:
    struct TicketComponents {
        Ref<Norvex::WorldSpaceTweener> Tweener;
        Ref<Hostside::Image> Image;
        Ref<SceneObject> ParticleSystemObject;
        static void Describe(TypeDescription<TicketComponents> type);
    };

    void Bind() override {}
    void Unbind() override { Stop(); }

    void PlayShowTicketAnimation() const;
    void PlayGetTicketAnimation(Action onComplete, float fadeTime = 0);
    // Called by clips.
    void TweenTicket(int32_t ticketIndex);
    // Stops without calling onComplete.
    void Stop();

    static void Describe(TypeDescription<PrizeShopTicketAnimation> type);

private:
    Routine WaitForAnimation(Action onComplete);
    void HideParticles() const;

    Ref<ClipPlayer> ticketAnimation;
    Ref<CanvasGroup> canvasGroup;
    std::vector<TicketComponents> ticketComponents;
    Ref<SceneObject> starsTransform;
    Ref<RectTransform> destinationTransform;
    Ref<AnimationClip> getTicketAnimationClip, showTicketAnimationClip;
    Ref<Norvex::SoundDefinition> getTicketsSoundDefinition;

    Routine waitForAnimation;
};

// What the shopkeeper says: a greeting, how little time is left, when new prizes come, or a text from the popup.
class PrizeShopSpeechBubble final : public Norvex::AbstractBindableComponent {
public:
    static constexpr std::string_view PRIZE_SHOP_TUTORIAL_NAME = "prizeShopIntroTutorial";

    void Bind() override;
    void Unbind() override {}

    // Makes the shopkeeper say this text. The next Bind keeps it instead of choosing another text.
    void SetText(const std::string &value, bool isRed);
    void SetRed(bool value);

    static void Describe(TypeDescription<PrizeShopSpeechBubble> type);

private:
    void Say(const std::string &words, bool isRed);

    Ref<Image> bubble, triangle;
    Ref<SceneObject> exclamationPoint;
    Ref<Label> text;
    std::string introTextKey, lastWarningTextKey, firstWarningTextKey, restockTextKey;
    WeakReference redBubbleRef, redTriangleRef, brownBubbleRef, brownTriangleRef;

    bool red = false;
    bool reshowText = false;
};

}
