/*
 * Shows parts of a quest in a popup: its time left, one of its rewards, a pointer on a meter and a
 * picked text. The time displays share one path: Setup stores the model, then OnSecond writes the
 * text and after that chooses the background, while subclasses replace single steps such as
 * TextUiString. A reward is read from the quest in Bind, so Setup has to come first. The pointer
 * and the text picker hold no quest and work with the values and keys they are given.
 */
#include "Game/EventKit/Popups/QuestPopupParts.h"

#include "Game/EventKit/Quests/BaseQuestModel.h"
#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// --- Time left ---

QuestModelState BaseQuestTimeLeft::State() const {
    // A model that is null or isn't an IQuestModel counts as Locked, so it gets neither the
    // warning nor the text for granted rewards.
    const auto quest = dynamic_cast<const IQuestModel *>(model.Get());
    return quest ? quest->State() : QuestModelState::Locked;
}

void BaseQuestTimeLeft::OnSecond() {
    UpdateOnSecond();
    CheckExpiration();
}

void BaseQuestTimeLeft::CheckExpiration() {
    // UpdateExpiration is called each time, also with false, so that the normal background returns
    // once the warning ends. A quest without a QuestExpirationWarning, or in another state than
    // InProgress, doesn't warn.
    const auto quest = dynamic_cast<const BaseQuestModel *>(model.Get());
    const auto warning = quest ? quest->GetComponent<QuestExpirationWarning>() : nullptr;
    UpdateExpiration(warning && State() == QuestModelState::InProgress && warning->ShouldShowWarning(*quest));
}

void QuestTimeLeft::Setup(IBaseQuestModel *const &data) {
    model = data;
    const ServiceRef<IQuestModelManager> quests;
    if (!overrideEventType || !quests)
        return;
    // Only the first quest found is used. If there is none, the given quest, which was stored
    // above, stays.
    if (const std::vector<IQuestModel *> named = quests->GetQuestByTypeName(eventType); !named.empty())
        model = dynamic_cast<IBaseQuestModel *>(named.front());
}

std::string QuestTimeLeft::TextUiString() {
    return TimeFormat::MillisecondsToHumanReadable(model->TimeLeft(), TimePrecision::Days);
}

void QuestTimeLeft::ShowText(std::string_view text) {
    if (textUi)
        textUi->SetText(text);
}

void QuestTimeLeft::UpdateOnSecond() {
    if (textUi)
        UpdateTextUi();
}

void QuestTimeLeft::UpdateTextUi() {
    // When no time is left, or without a key, TextUiString is shown alone. Otherwise it fills the
    // placeholder of the translated text.
    const bool isBare = model->TimeLeft() == 0 || textKey.empty();
    ShowText(isBare ? TextUiString() : Services::Translation()->Translate(textKey, TextUiString()));
}

void QuestTimeLeft::UpdateExpiration(bool warn) {
    if (backgroundImage)
        backgroundImage->SetSprite((warn ? warningBackground : normalBackground).Get());
}

void RecurringQuestTimeLeft::UpdateTextUi() {
    // This way bypasses textKey: unless a subclass overrides CompletedTextUiString, the bare time
    // is shown after the rewards have been granted.
    if (State() == QuestModelState::RewardsGranted)
        return ShowText(CompletedTextUiString());
    QuestTimeLeft::UpdateTextUi();
}

// Keeps the translation in the given member, since UpdateTextUi asks for it again at each
// OnSecond. An empty translation is kept too, because the test is for a missing value, not for an
// empty text.
std::string RecurringQuestTimeLeftText::Translated(std::optional<std::string> &text, const std::string &key) {
    if (!text)
        text = Services::Translation()->Translate(key);
    return *text;
}

// --- Rewards ---

static int32_t OrderOf(const RewardModel &reward) {
    const Value *order = reward.FindData("order");
    // An order that is missing or can't be converted becomes INT32_MAX and sorts last: the orders
    // 2, none and 1 give 1, 2, none.
    return order ? TryConvert<int32_t>(*order).value_or(INT32_MAX) : INT32_MAX;
}

void QuestReward::Bind() {
    const auto rewarding = dynamic_cast<const AbstractQuestModel *>(quest.Get());
    const RewardInfo info = rewarding ? rewarding->RewardInfo() : RewardInfo();
    std::vector<RewardInfoData> rewards = info.Rewards();
    // The test for negative values comes before the cast, which would turn -1 into a huge size.
    // With two rewards, the indexes 0 and 1 pass; any other hides the host until a later Bind
    // finds a reward.
    const bool isThere = rewardIndex >= 0 && size_t(rewardIndex) < rewards.size();
    Host()->SetActive(isThere);
    if (!isThere)
        return;
    // Sorts a local copy, so the quest's list keeps its order. Since the sort is stable, rewards
    // with equal orders keep their places, and components with different indexes show different
    // rewards.
    std::ranges::stable_sort(rewards, {}, OrderOf);
    const RewardInfoData &reward = rewards[size_t(rewardIndex)];
    // If the type is blank or has no strategy, the text and the picture stay as they were.
    IRewardStrategy *strategy = Trim(reward.Type()).empty() ? nullptr : FindRewardStrategy(reward.Type());
    if (!strategy)
        return;
    // The generated model only serves the text; the icon is looked up with the quest's own reward
    // data.
    const std::shared_ptr<RewardModel> shown = strategy->Generate(reward.Amount(), true);
    if (rewardText && shown)
        rewardText->SetText(RewardFormatter::GetRewardAmount(*shown, true, false));
    icon.Load(rewardImage.Get(), strategy->GetAssetFromModel(&reward, RewardAssetKeys::ICON));
}

// --- The pointer on a meter ---

void PopupQuestPointer::Offset(float offsetPercent) {
    // The way is measured from the start position, so repeated calls don't add up. On a meter 400
    // wide, 0.25 puts the pointer 100 to the right of its start. The width is read at each call,
    // so a resized meter needs a new call.
    const float way = offsetPercent * parentTransform->Rect().width;
    GetTransform()->SetLocalPosition(startPosition + Vector3(way, 0));
}

void PopupQuestPointer::SetAmount(float newAmount) {
    if (amount)
        amount->SetText(Format("{0}", newAmount));
}

void PopupQuestPointer::SetProgressBar(float progress) {
    if (progressBar)
        progressBar->SetFillAmount(progress);
}

void PopupQuestPointer::SetGamePieceSprite(Sprite *sprite) {
    if (gamePiece)
        gamePiece->SetSprite(sprite);
}

// --- Picking a text ---

void TextKeyPicker::PickText() {
    const auto count = int32_t(textKeys.size());
    if (count == 0)
        return;
    // The remainder leads from the last key back to the first: with three keys, index 2 becomes (2
    // + 1) % 3 = 0.
    index = randomize ? SharedRandom().NextInt(0, count) : (index + 1) % count;
    const std::string &key = textKeys[size_t(index)];
    const std::string picked = Services::Translation()->Translate(key);
    // A translation equal to its key counts as missing, and the label is emptied rather than
    // showing the key.
    text->SetText(picked == key ? "" : picked);
}

void QuestBindableComponent::Describe(TypeDescription<QuestBindableComponent> type) {
    type.Base<AbstractBindableComponent>();
}
void BaseQuestTimeLeft::Describe(TypeDescription<BaseQuestTimeLeft> type) { type.Base<AbstractBindableComponent>(); }
void QuestTimeLeft::Describe(TypeDescription<QuestTimeLeft> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&QuestTimeLeft::textUi, &QuestTimeLeft::backgroundImage, &QuestTimeLeft::normalBackground,
                &QuestTimeLeft::warningBackground, &QuestTimeLeft::overrideEventType, &QuestTimeLeft::eventType,
                &QuestTimeLeft::textKey>();
}
void RecurringQuestTimeLeft::Describe(TypeDescription<RecurringQuestTimeLeft> type) { type.Base<QuestTimeLeft>(); }
void RecurringQuestTimeLeftText::Describe(TypeDescription<RecurringQuestTimeLeftText> type) {
    // The two kept translations are left out, since Translated fills them at run time.
    type.Base<RecurringQuestTimeLeft>()
        .Fields<&RecurringQuestTimeLeftText::normalTextKey, &RecurringQuestTimeLeftText::completedTextKey>();
}
void QuestReward::Describe(TypeDescription<QuestReward> type) {
    type.Base<QuestBindableComponent>()
        .Fields<&QuestReward::rewardIndex, &QuestReward::rewardText, &QuestReward::rewardImage>();
}
void PopupQuestPointer::Describe(TypeDescription<PopupQuestPointer> type) {
    // startPosition is left out, since OnCreated takes it from the transform.
    type.Base<Component>()
        .Fields<&PopupQuestPointer::arrow, &PopupQuestPointer::gamePiece, &PopupQuestPointer::progressBar,
                &PopupQuestPointer::amount, &PopupQuestPointer::parentTransform>();
}
void TextKeyPicker::Describe(TypeDescription<TextKeyPicker> type) {
    type.Base<Component>()
        .Fields<&TextKeyPicker::textKeys, &TextKeyPicker::randomize, &TextKeyPicker::text>()
        .Methods<&TextKeyPicker::PickText>();
}
DESCRIBED_TYPE(QuestBindableComponent, "Tarrowby.QuestBindableComponent")
DESCRIBED_TYPE(QuestTimeLeft, "Tarrowby.QuestTimeLeft")
DESCRIBED_TYPE(RecurringQuestTimeLeft, "Tarrowby.RecurringQuestTimeLeft")
DESCRIBED_TYPE(RecurringQuestTimeLeftText, "Tarrowby.RecurringQuestTimeLeftText")
DESCRIBED_TYPE(QuestReward, "Tarrowby.QuestReward")
DESCRIBED_TYPE(PopupQuestPointer, "Tarrowby.PopupQuestPointer")
DESCRIBED_TYPE(TextKeyPicker, "Tarrowby.TextKeyPicker")

}
