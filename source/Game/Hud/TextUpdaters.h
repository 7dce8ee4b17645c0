#pragma once

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Text/TextUpdater.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
class AbstractPopup;
class SoundDefinition;
struct PopupClosedEvent;
}

// Labels that keep up with what the player has.
namespace Tarrowby {

class Hearts;
class ICurrency;

// A clip beside the label, such as a pop, is played when one text follows another.
class LabelTextUpdater : public Norvex::Components::UI::TextUpdater<Label> {
public:
    static void Describe(TypeDescription<LabelTextUpdater> type);

protected:
    void UpdateText(const std::string &text) override;
};
// Texts in the world and on a canvas are labels alike.
using TextMeshUpdater = LabelTextUpdater;
using UITextUpdater = LabelTextUpdater;

class UserTextUpdater : public LabelTextUpdater {
public:
    static void Describe(TypeDescription<UserTextUpdater> type);

protected:
    // Of the player's inventory; none where it has no such one.
    static ICurrency *CurrencyOf(std::string_view key);
    // What the counters of the map leave out. A popup's own one counts all.
    int32_t SecretAmount(std::string_view reward) const;
};

// Coins that come are counted once the player has seen them: when the popup that tells of them has closed, or
// no other one lies over the label any more. They fly here from the middle of the screen, if there is a coin that can.
class CoinsTextUpdater final : public UserTextUpdater, public Norvex::IBindableComponent {
public:
    // Shows them all.
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<CoinsTextUpdater> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnUpdate() override;
    std::string BuildString(Norvex::Observable &) const override;
    void UpdateText(const std::string &text) override;

private:
    int32_t Count() const;
    void Show(int32_t count);
    // By a popup that it is no part of.
    bool IsCovered() const;
    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    void FlyIn();

    // Lies where it is counted, and is switched off.
    Ref<SceneObject> flyingCoin;
    Ref<Norvex::SoundDefinition> flyingSound;

    Ref<ICurrency> _coins;
    Ref<Norvex::IComponentBinder> componentBinder;
    // None until the first time.
    std::optional<int32_t> shown;
    // For how many seconds new coins have been free to see. None while there are none.
    std::optional<float> secondsInView;
    // As many as it knew of last.
    int32_t known = 0;
    // So many were left out last.
    int32_t secret = 0;
    // The popup that was there when they came, or came with them. Closed, it was the one that told of them.
    Ref<Norvex::AbstractPopup> firstCover;
    // It has closed, or a popup of rewards has, or they were secret until now.
    bool areSeen = false;
};

// The hearts, and the time until the next one or until they are no longer unlimited.
class HeartsTextUpdater final : public UserTextUpdater {
public:
    static void Describe(TypeDescription<HeartsTextUpdater> type);

protected:
    void OnCreated() override;
    void OnLateUpdate() override;
    std::string BuildString(Norvex::Observable &) const override;
    void UpdateFromTarget(Norvex::Observable &observable) override;

private:
    // None, or less, while they are not unlimited.
    int64_t UnlimitedSeconds() const;
    void UpdateTexts();
    void UpdateTimerText();

    // The key of what stands in place of the time while no heart is awaited.
    std::string fullText;
    // Without it nothing is written at all.
    Ref<Label> timerTag;
    // In place of the count while they are unlimited.
    Ref<Image> infiniteText;

    Ref<Hearts> hearts;
    bool areTextsDue = false;
    // The minutes of unlimited hearts that the texts leave out.
    int32_t secret = 0;
};

// The time that is left of an unlimited booster.
class UnlimitedBoosterTextUpdater final : public Component {
public:
    // The id of its timebox.
    std::string unlimitedBoosterName;

    // Looks the timebox up anew.
    void UpdateState();
    // And from now on every second. Once the time is over the text stays.
    void UpdateText();

    static void Describe(TypeDescription<UnlimitedBoosterTextUpdater> type);

protected:
    void OnCreated() override;

private:
    Ref<Label> textComponent;

    Norvex::ITimeboxService::Timebox state;
    bool followsSeconds = false;
};

// Puts the number of the chosen level into the {0} of a label, once.
class LevelNumberTextFormatter final : public Norvex::CoreBehaviour {
public:
    static void Describe(TypeDescription<LevelNumberTextFormatter> type);

protected:
    void OnCreated() override;

private:
    Ref<Label> text;
};

}
