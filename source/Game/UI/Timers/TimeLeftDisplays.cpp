/*
 * Turns the milliseconds a model has left into text, colours, materials and sprites. On each tick
 * a banner decides between running, low and ended, and then calls SetTextTimeLeft, which the gem
 * banner overrides to hide itself. Event banners look up their low-time provider in Setup and
 * quest banners in Bind; without one, a banner updates nothing. The competition display asks for
 * its layer on every tick, and the achievement display compares the time with a configured
 * threshold.
 */
#include "Game/UI/Timers/TimeLeftDisplays.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Achievements/ITimedAchievementModel.h"

#include "Engine/LiveEvents/IPvpStandardizedEventLayer.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/EndedText.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The display's type selects the logger, so an error is logged under the component that reports
// it.
template <typename Display>
static void ReportOfTimer(const std::string &text) {
    Services::GetLogger<Display>().Error(text);
}

template <typename Model>
void TimeLeftBanner<Model>::Unbind() {
    // The pointer doesn't keep the model alive, so it is dropped with the binding. Until a new one
    // is set, OnSecond returns at once.
    lowTimeProvider = nullptr;
    TimeLeftDisplay<Model>::Unbind();
}

template <typename Model>
void TimeLeftBanner<Model>::OnSecond() {
    if (!lowTimeProvider)
        return;
    // Zero and less count as ended. That state wins over low time, so an ended banner goes back to
    // its default colour and material.
    const bool hasEnded = this->model->TimeLeft() <= 0;
    const bool isLow = !hasEnded && lowTimeProvider->IsOnLowTime();
    if (baseBarImage)
        baseBarImage->SetColor(isLow ? colorOnLowTime : defaultColor);
    Material *material = (isLow ? materialOnLowTime : defaultMaterial).Get();
    // Compared first, so that the label isn't given the same material again every second.
    if (textUi && textUi->SharedMaterial() != material)
        textUi->SetSharedMaterial(material);
    if (looks)
        looks->Show(hasEnded ? "ended" : isLow ? "low" : "running");
    SetTextTimeLeft();
}

template <typename Model>
void TimeLeftBanner<Model>::SetTextTimeLeft() {
    if (textUi)
        textUi->SetText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(this->model->TimeLeft()));
}

template <typename Model>
void TimeLeftBanner<Model>::Describe(TypeDescription<TimeLeftBanner> type) {
    // The type depends on Model, so each call needs the word template; without it, the < would be
    // read as less-than.
    type.template Base<AbstractBindableComponent>()
        .template Field<&TimeLeftBanner::textUi>("textUi")
        .template Field<&TimeLeftBanner::baseBarImage>("baseBarImage")
        .template Field<&TimeLeftBanner::defaultColor>("defaultColor")
        .template Field<&TimeLeftBanner::defaultMaterial>("defaultMaterial")
        .template Field<&TimeLeftBanner::colorOnLowTime>("colorOnLowTime")
        .template Field<&TimeLeftBanner::materialOnLowTime>("materialOnLowTime")
        .template Field<&TimeLeftBanner::looks>("looks");
}

// The members are defined in this source file, so the banners for both kinds of model must be
// instantiated here for other files to link. A banner for another kind of model needs its own
// line.
template class TimeLeftBanner<IEventModel>;
template class TimeLeftBanner<IBaseQuestModel>;

// --- Events ---

void StandardizedEventModelTimeLeftBanner::Setup(IEventModel *const &eventModel) {
    // A null model is accepted but logged. It leaves the provider null too, and Bind then refuses
    // to start.
    model = eventModel;
    lowTimeProvider = model ? model->Find<ILowTimeProvider>() : nullptr;
    if (!lowTimeProvider)
        ReportOfTimer<StandardizedEventModelTimeLeftBanner>(
            "StandardizedEventModelTimeLeftBanner Setup could not get ILowTimeProvider from eventModel " +
            (model ? model->Id() : "null model"));
}

void StandardizedEventModelTimeLeftBanner::Bind() {
    // Without both, the banner never joins the ticker, so it keeps whatever it showed before.
    if (model && lowTimeProvider)
        return TimeLeftBanner::Bind();
    ReportOfTimer<StandardizedEventModelTimeLeftBanner>(
        "StandardizedEventModelTimeLeftBanner Bind had null cachedEventModel or low time provider!");
}

void StandardizedEventModelTimeLeftBanner::Unbind() {
    // The quest banner, in contrast, keeps its model and can be bound again without another Setup.
    model = nullptr;
    TimeLeftBanner::Unbind();
}

void LeaderboardEventGemPvpTimeLeftBanner::SetTextTimeLeft() {
    // TimeLeft is in milliseconds, so less than 1 means that the event is over.
    if (model->TimeLeft() < 1) {
        const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(model.Get());
        // An event without a layer counts as not seen, just like a locked one. The banner is then
        // hidden and its text left alone.
        const bool isSeen = layer && layer->CurrentState() != PlayerFacingStates::LOCKED;
        timeLeftBannerObj->SetActive(isSeen);
        if (!isSeen)
            return;
    }
    TimeLeftBanner::SetTextTimeLeft();
}

// --- Quests ---

void StandardizedQuestTimeLeft::Bind() {
    // Looked up on each Bind, because Unbind clears it. If the quest has none, the banner still
    // binds, but its ticks do nothing.
    lowTimeProvider = model ? model->Find<ILowTimeProvider>() : nullptr;
    if (!lowTimeProvider)
        ReportOfTimer<StandardizedQuestTimeLeft>(
            "StandardizedQuestTimeLeft Bind could not get LowTimeProvider from quest " + (model ? model->Id() : ""));
    // The exchange comes first so that the flag is set on the first Bind in any case. A later Bind
    // could find the bar still in its low-time colour and would take that for the default.
    if (!std::exchange(hasDefaults, true) && !defaultMaterial) {
        defaultColor = baseBarImage ? baseBarImage->Color() : defaultColor;
        defaultMaterial = textUi ? textUi->SharedMaterial() : nullptr;
    }
    TimeLeftBanner::Bind();
}

// --- Competitions ---

void StandardizedPvpTimeLeftComponent::TryUpdateTimeText() {
    // A model without this layer leaves the text and the background as they are.
    const auto layer = model->Find<IPvpStandardizedEventLayer>();
    if (!layer)
        return;
    // Read once, so that the check for the end and the text use the same time.
    const int64_t timeLeft = model->TimeLeft();
    if (timerText)
        timerText->SetText(TimeFormat::HasEnded(timeLeft)
                               ? EndedText(END_KEY)
                               : TimeFormat::MillisecondsToStandardizedHumanReadable(timeLeft));
    if (timerBackgroundImage)
        timerBackgroundImage->SetColor(layer->IsOnLowTime() ? timerLowTimeBackgroundColor : timerNormalBackgroundColor);
}

// --- Achievements ---

void AchievementTimeLeft::Setup(IEventModel *const &achievement) {
    // The given achievement stays in place unless the override is on, the manager exists and its
    // first achievement of that type is an event model.
    model = achievement;
    const ServiceRef<IAchievementModelManager> manager;
    if (!overrideEventType || !manager)
        return;
    if (const auto timed = dynamic_cast<IEventModel *>(manager->GetFirstByTypeName(eventType)))
        model = timed;
}

void AchievementTimeLeft::Bind() {
    // Has to come before the base Bind, which ticks at once and may already need the text. The
    // translation is kept until the next Bind.
    endTextUiString = Services::Translation()->Translate(timeEndedKey);
    TimeLeftDisplay::Bind();
}

void AchievementTimeLeft::OnSecond() {
    if (textUi)
        textUi->SetText(TimeText());
    Sprite *background = (IsAboutToExpire() ? warningBackground : normalBackground).Get();
    // The sprite is only set when it changes, not on every tick.
    if (backgroundImage && backgroundImage->Sprite() != background)
        backgroundImage->SetSprite(background);
}

std::string AchievementTimeLeft::TimeText() const {
    if (model->TimeLeft() < 1)
        return endTextUiString;
    const std::string time = TimeFormat::MillisecondsToHumanReadable(model->TimeLeft(), TimePrecision::Days);
    // Without a key the bare time is shown; otherwise the translation receives the time as its
    // argument.
    return textKey.empty() ? time : Services::Translation()->Translate(textKey, time);
}

// Warns once the whole seconds left are no more than the threshold. With 3600 seconds, 3,600,999
// ms already warn, since the division gives 3600, while 3,601,000 ms don't. After the end the
// normal background returns, and a model that isn't a timed achievement never warns.
bool AchievementTimeLeft::IsAboutToExpire() const {
    const auto achievement = dynamic_cast<const ITimedAchievementModel *>(model.Get());
    return achievement && model->TimeLeft() > 0 &&
           achievement->ConfigData<int32_t>(configId, defaultWarningSeconds) >= model->TimeLeft() / 1000;
}

void StandardizedEventModelTimeLeftBanner::Describe(TypeDescription<StandardizedEventModelTimeLeftBanner> type) {
    type.Base<TimeLeftBanner>();
}
void LeaderboardEventGemPvpTimeLeftBanner::Describe(TypeDescription<LeaderboardEventGemPvpTimeLeftBanner> type) {
    type.Base<StandardizedEventModelTimeLeftBanner>()
        .Fields<&LeaderboardEventGemPvpTimeLeftBanner::timeLeftBannerObj>();
}
void StandardizedQuestTimeLeft::Describe(TypeDescription<StandardizedQuestTimeLeft> type) {
    // hasDefaults is left out of the description, since it only matters while the game runs.
    type.Base<TimeLeftBanner>();
}
void StandardizedPvpTimeLeftComponent::Describe(TypeDescription<StandardizedPvpTimeLeftComponent> type) {
    using Self = StandardizedPvpTimeLeftComponent;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::timerText, &Self::timerBackgroundImage, &Self::timerNormalBackgroundColor,
                &Self::timerLowTimeBackgroundColor>();
}
void AchievementTimeLeft::Describe(TypeDescription<AchievementTimeLeft> type) {
    using Self = AchievementTimeLeft;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::textUi, &Self::backgroundImage, &Self::normalBackground, &Self::warningBackground,
                &Self::overrideEventType, &Self::eventType, &Self::textKey, &Self::configId,
                &Self::defaultWarningSeconds, &Self::timeEndedKey>();
}
DESCRIBED_TYPE(StandardizedEventModelTimeLeftBanner, "Tarrowby.StandardizedEventModelTimeLeftBanner")
DESCRIBED_TYPE(LeaderboardEventGemPvpTimeLeftBanner, "Tarrowby.LeaderboardEventGemPvpTimeLeftBanner")
DESCRIBED_TYPE(StandardizedQuestTimeLeft, "Tarrowby.StandardizedQuestTimeLeft")
DESCRIBED_TYPE(StandardizedPvpTimeLeftComponent, "Tarrowby.StandardizedPvpTimeLeftComponent")
DESCRIBED_TYPE(AchievementTimeLeft, "Tarrowby.AchievementTimeLeft")

}
