/*
 * Puts the word event on the welcome screen, as an ordinary item and as a featured one.
 * OfPresentWord decides whether each component is shown, while the two view classes fill the
 * labels from the event's localization and, for the ordinary item, its time left. Both reach the
 * model through IHintWordsQuestModel and allow for a model or localization that is missing.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsPopupConfigs.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"
#include "Game/UI/Text/LabelTextUtility.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"
#include "Game/Welcome/WelcomeTemplateComponents.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// What the word event shows on the welcome screen, such as "Word 2 of 5".

class HintWordsWelcomeEventItem final : public WelcomeEventItem {
public:
    // The base class binds first. Without a localization, the word label is left untouched.
    void Bind() override {
        WelcomeEventItem::Bind();
        if (Words())
            ShowText(wordText, Words()->CurrentWordNumberOfTotalWordCount());
    }
    void OnInfoClick() override {
        const auto *event = EventModel();
        if (IsInputBlocked() || !event)
            return;
        const auto config = std::make_shared<HintWordsInfoPopupConfig>();
        config->ID = event->Id();
        // The player came from the welcome screen, so closing the info popup shouldn't lead on to
        // the progress popup.
        config->DisplayProgressPopupOnClose = false;
        Services::Popup()->DisplayImmediate(config);
    }

    static void Describe(TypeDescription<HintWordsWelcomeEventItem> type) {
        type.Base<WelcomeEventItem>().Fields<&HintWordsWelcomeEventItem::wordText>();
    }

private:
    // Null if the model isn't a word event, and also if it has no localization, which is the
    // interface's default. Callers can therefore test this one pointer for both cases.
    const IHintWordsLocalization *Words() const {
        const auto *event = ModelAs<IHintWordsQuestModel>();
        return event ? event->Localization() : nullptr;
    }
    void BindTitleText() override {
        if (Words())
            ShowText(eventTitle, Words()->HintWordsTitle());
        else
            WelcomeEventItem::BindTitleText();
    }
    // Counts down the time for the current day's words, so it can run out while the event still
    // has days to come.
    void UpdateTimerOnSecond() override {
        if (const auto *event = ModelAs<IHintWordsQuestModel>())
            ShowText(eventTimer, TimeFormat::MillisecondsToStdHumanReadableWithEnded(event->TaskTimeLeftMs()));
        else
            WelcomeEventItem::UpdateTimerOnSecond();
    }

    Ref<Label> wordText;
};
DESCRIBED_TYPE(HintWordsWelcomeEventItem, "Tarrowby.HintWordsWelcomeEventItem")

class WelcomeFeaturedHintWords final : public WelcomeFeaturedEventQuestComponentBinder {
public:
    static void Describe(TypeDescription<WelcomeFeaturedHintWords> type) {
        type.Base<WelcomeFeaturedEventQuestComponentBinder>().Fields<&WelcomeFeaturedHintWords::wordNumberText>();
    }

private:
    // Unlike the ordinary item, this asks for an active event. Otherwise it returns without
    // calling the base class, and both labels keep what they had.
    void BindDescriptionText() override {
        const auto *event = ModelAs<IHintWordsQuestModel>();
        const IHintWordsLocalization *words = event && event->IsActive() ? event->Localization() : nullptr;
        if (!words)
            return;
        LabelTextUtility::SetText(eventDescription, words->WelcomeScreenDescription());
        LabelTextUtility::SetText(wordNumberText, words->CurrentWordNumberOfTotalWordCount());
    }

    Ref<Label> wordNumberText;
};
DESCRIBED_TYPE(WelcomeFeaturedHintWords, "Tarrowby.WelcomeFeaturedHintWords")

// An item of the welcome screen that is shown as long as there is a word to guess.
template <typename Base>
struct OfPresentWord : Base {
    using Base::ShouldShow;
    // A model of another kind makes the cast null and hides the item. For a word event, the base
    // class's conditions must hold as well, and the day must not be terminated.
    bool ShouldShow(IComponentHolder &model) const override {
        const auto *event = dynamic_cast<const IHintWordsQuestModel *>(&model);
        return event && Base::ShouldShow(model) && !event->IsTaskTerminated();
    }
    static void Describe(TypeDescription<OfPresentWord> type) { type.template Base<Base>(); }
};
using WelcomeEventComponentHintWords = OfPresentWord<WelcomeEventComponent>;
using WelcomeFeaturedComponentHintWords = OfPresentWord<WelcomeFeaturedComponent>;
// Each instance of the template is registered separately, under the name of its alias.
DESCRIBED_TYPE(WelcomeEventComponentHintWords, "Tarrowby.WelcomeEventComponentHintWords")
DESCRIBED_TYPE(WelcomeFeaturedComponentHintWords, "Tarrowby.WelcomeFeaturedComponentHintWords")

}
