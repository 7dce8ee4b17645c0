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

// Updates a label, and plays the clip on its object, if any, when the text changes.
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
    // A currency of the player's inventory, or null.
    static ICurrency *CurrencyOf(std::string_view key);
    // The amount that the map's counters leave out, as the player hasn't seen it yet. 0 for a popup's own counter.
    int32_t SecretAmount(std::string_view reward) const;
};

// Shows the number of coins. New ones are added once the player has seen them: when the popup that tells of them has
// closed, or no other popup lies over the label any more. If flyingCoin is set, coins fly here from the middle of the
// screen.
class CoinsTextUpdater final : public UserTextUpdater, public Norvex::IBindableComponent {
public:
    // Updates the label at once, without waiting for popups to close.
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
    // Whether another popup lies over the label.
    bool IsCovered() const;
    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    void FlyIn();

    // The template of the coins that fly in: inactive, and placed where they land.
    Ref<SceneObject> flyingCoin;
    Ref<Norvex::SoundDefinition> flyingSound;

    Ref<ICurrency> _coins;
    Ref<Norvex::IComponentBinder> componentBinder;
    // The number on the label. Unset before the first update.
    std::optional<int32_t> shown;
    // For how many seconds new coins have been in view, without a popup over the label. Unset while there are none.
    std::optional<float> secondsInView;
    // The player's coins at the last update.
    int32_t known = 0;
    // How many coins were still secret at the last update, since the player hadn't been shown them yet.
    int32_t secret = 0;
    // The popup that was open when the new coins came, or opened with them. It shows the coins, so they count as seen
    // when it closes.
    Ref<Norvex::AbstractPopup> firstCover;
    // Whether the new coins count as seen, usually because the popup that showed them has closed. Then the label may
    // change even while another popup covers it.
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
    // How many seconds of unlimited hearts to show; 0 or less if there are none.
    int64_t UnlimitedSeconds() const;
    void UpdateTexts();
    void UpdateTimerText();

    // The key of the text that replaces the time while the hearts are full.
    std::string fullText;
    // The label for the time. Without it, the count isn't written either.
    Ref<Label> timerTag;
    // Replaces the count while hearts are unlimited.
    Ref<Image> infiniteText;

    Ref<Hearts> hearts;
    bool areTextsDue = false;
    // The minutes of unlimited hearts that the texts leave out, since the player hasn't been shown them yet.
    int32_t secret = 0;
};

// The time that is left of an unlimited booster.
class UnlimitedBoosterTextUpdater final : public Component {
public:
    // The id of the booster's timebox.
    std::string unlimitedBoosterName;

    // Looks the timebox up again.
    void UpdateState();
    // Updates the text now and every second. The last text stays when the time is over.
    void UpdateText();

    static void Describe(TypeDescription<UnlimitedBoosterTextUpdater> type);

protected:
    void OnCreated() override;

private:
    Ref<Label> textComponent;

    Norvex::ITimeboxService::Timebox state;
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
