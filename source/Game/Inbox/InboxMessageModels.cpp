/*
 * Carries out what accepting an inbox message does: it grants rewards, answers requests for lives
 * or opens portals. An OnAccept that has a condition tests it first and returns false to leave the
 * message; otherwise it acts and then asks for the deletion. Reward models share ApplyReward,
 * which draws key, quantity and data from virtual getters, so subclasses mostly replace a getter.
 * Rewards are applied under the Inbox source, which ShowPresents later names to the reward flow.
 * The V3 models delete through InboxV3Manager, the others through IInboxManager.
 */
#include "Game/Inbox/InboxMessageModels.h"

#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/InboxMessageTypes.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/Hearts.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardSources.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

constexpr std::string_view HEARTS = Store::Currencies::HEARTS;

// Uses the same source as ShowPresents, which asks the reward flow for the Inbox source alone. A
// reward applied under another source would not belong to that popup.
void Grant(const RewardModel &reward) { ServiceRef<IRewardService>()->Apply(reward, &RewardSources::Get().Inbox); }

void AnnounceReceived(const Message &message, int32_t amount, std::string giftId) {
    SocialEventReceived event;
    // The event owns a copy, so a listener that keeps it does not depend on how long the caller's
    // message lives.
    event.Message = std::make_shared<Message>(message);
    event.Sender = message.fromId;
    event.Amount = amount;
    event.GiftId = std::move(giftId);
    Services::Event()->Dispatch(event);
}

// Null if the player's state is broken.
const Hearts *PlayersHearts() {
    // The cast also gives null if the currency is there but is not a Hearts, so callers have to
    // test the result.
    return dynamic_cast<const Hearts *>(ServiceRef<User>()->GetComponent<IInventory>()->GetCurrency(HEARTS));
}
// With a maximum of 5, a player with 4 hearts needs a life and one with 5 does not. While a time
// modifier is active the answer is no, whatever the count.
bool NeedsLife(const Hearts &hearts) {
    return !hearts.IsTimeModifierActive() && hearts.Quantity() < hearts.MaxHearts();
}

// Explains why some messages stay in the inbox. The explanation comes once for all of them, after the gifts of the
// accepted messages have been shown.
void ExplainThatSomeWait(std::string_view explanation) {
    // Captures the view, not the text, and runs a frame later. So the explanation must outlive
    // this call, as the constants passed by the callers do.
    const auto explain = [explanation] {
        const ServiceRef<IPopupService> popups;
        const auto isShown = [&](const std::shared_ptr<PopupConfig> &popup) {
            const auto *message = dynamic_cast<const BasicMessagePopupConfig *>(popup.get());
            return message && message->mainText == explanation;
        };
        // Each waiting message schedules its own call. The first sets the popup, and the later
        // ones stop here because it is queued or already on screen. Another popup that is queued
        // also takes precedence, and then no explanation is given.
        if (popups->NextPopup() || isShown(popups->CurrentPopupConfig()))
            return;
        const auto config = std::make_shared<BasicMessagePopupConfig>();
        config->title = "mail_title";
        config->mainText = explanation;
        config->affirmativeText = "ok";
        config->hasCloseButton = true;
        popups->SetNextPopup(config);
    };
    Services::Async()->OnNextFrame(explain);
}

constexpr std::string_view LIVES_WAIT = "remaining_messages_saved_body", PORTALS_WAIT = "portal_message_saved_body";

// Returns true at once, since the message counts as accepted. Whether the deletion worked is told
// to the callback alone.
bool DeleteFromCurrentInbox(const Message &message, const IInboxManager::Callback &callback) {
    ServiceRef<InboxV3Manager>()->DeleteMessage(message.id, callback);
    return true;
}

}

void InboxUtilities::ShowPresents() {
    if (const ServiceRef<IRewardFlowManager> flow; flow)
        flow->ShowPopup({&RewardSources::Get().Inbox});
}

// --- Rewards ---

void RewardInboxMessageModel::ApplyReward(const Message &message) const {
    // Without a key nothing is granted, but OnAccept still goes on to delete the message.
    if (const std::optional<std::string> key = GetRewardKey(message))
        Grant({*key, GetRewardQuantity(message), GetRewardData(message)});
}

Dictionary RewardInboxMessageModel::GetRewardData(const Message &message) const {
    // The const does not keep Set from filling the dictionary, and RRProgressInboxMessageModel
    // adds to the returned one in the same way.
    const Dictionary data;
    for (const auto &[messageKey, rewardKey] : messageToRewardDataMap) {
        // Fields that the message lacks are left out instead of being set to an empty value. With
        // a mapping from "a" to "b", a message with {"a": 7} gives {"b": 7}, and one without "a"
        // gives no "b".
        if (const Value *field = message.GenericData ? message.GenericData.Find(messageKey) : nullptr)
            data.Set(rewardKey, *field);
    }
    return data;
}

// Uses the virtual getters, so the text fits what ApplyReward will grant. A quantity of 3 is
// formatted, while 1 or 0 gives an empty text, as does a missing key.
std::string RewardInboxMessageModel::Amount(const Message &message) const {
    const std::optional<std::string> key = GetRewardKey(message);
    const int32_t quantity = GetRewardQuantity(message);
    return key && quantity > 1 ? RewardFormatter::GetRewardAmount({*key, quantity}, false, false) : "";
}

// A message without data counts as 0, not as 1.
int32_t RewardInboxMessageModel::GetRewardQuantity(const Message &message) const {
    return message.data ? message.data->quantity : 0;
}

bool RewardInboxMessageModel::OnAccept(const Message &message, const Callback &callback) {
    // The reward is applied before the deletion is requested. The callback hears about the
    // deletion only, not about the reward.
    ApplyReward(message);
    return AbstractInboxMessageModel::OnAccept(message, callback);
}

// The quantity in the message counts only if it comes from the administrators. A message that
// states 50 brings 50 lives from them, but 1 from a player, who could write any number into it.
int32_t LifeInboxMessageModel::GetRewardQuantity(const Message &message) const {
    return InboxUtilities::FromAdmin(&message) ? RewardInboxMessageModel::GetRewardQuantity(message) : 1;
}

bool LifeInboxMessageModel::OnAccept(const Message &message, const Callback &callback) {
    const Hearts *hearts = PlayersHearts();
    if (!hearts) {
        Services::GetLogger<LifeInboxMessageModel>().Error(
            "LifeInboxMessageModel.OnAccept due to null hearts currency");
        return false;
    }
    // Tested anew for each message, so when several are accepted together, those reached after the
    // hearts are full stay in the inbox. The quantity plays no part: with 4 of 5 hearts, a gift of
    // 3 lives is accepted.
    if (!NeedsLife(*hearts)) {
        ExplainThatSomeWait(LIVES_WAIT);
        return false;
    }
    // The key comes from ConstantRewardKeyInboxMessageModel, which always returns one, so the
    // empty fallback merely satisfies the optional.
    AnnounceReceived(message, GetRewardQuantity(message), GetRewardKey(message).value_or(""));
    return RewardInboxMessageModel::OnAccept(message, callback);
}

Dictionary RRProgressInboxMessageModel::GetRewardData(const Message &message) const {
    const Dictionary data = RewardInboxMessageModel::GetRewardData(message);
    // Set after the mapped fields, so that this value stands under "type" even if the asset maps a
    // message field to that name.
    data.Set("type", int32_t(101));
    return data;
}

// The asset says which field of the message holds the key. If that field yields no string, the
// result is nullopt and ApplyReward grants nothing.
std::optional<std::string> RewardKeyInboxMessageModel::GetRewardKey(const Message &message) const {
    return Lenient<std::string>(message.GenericData, messageKeyToRewardKey);
}

// The asset stores the table as a list, and this builds the map for lookups from it. Clearing
// first keeps old entries from surviving another load. If a name occurs twice, emplace keeps the
// first entry.
void MappedRewardKeyInboxMessageModel::OnLoaded() {
    rewardKeyDictionary.clear();
    for (const auto &[messageRewardKey, rewardKey] : rewardKeyMap)
        rewardKeyDictionary.emplace(messageRewardKey, rewardKey);
}

std::optional<std::string> MappedRewardKeyInboxMessageModel::GetRewardKey(const Message &message) const {
    const std::optional<std::string> named = RewardKeyInboxMessageModel::GetRewardKey(message);
    const auto mapping = named ? rewardKeyDictionary.find(*named) : rewardKeyDictionary.end();
    // The end iterator stands for both a missing name and a name without an entry, and in both
    // cases the base result is passed on. With an entry from "gold" to "Coins", "gold" becomes
    // "Coins", "Hearts" stays as it is, and nullopt stays nullopt.
    return mapping == rewardKeyDictionary.end() ? named : mapping->second;
}

bool RewardKeyInboxV3MessageModel::OnAccept(const Message &message, const Callback &callback) {
    // Calls ApplyReward directly, because the inherited OnAccept would ask IInboxManager for the
    // deletion, and this message lives in the other inbox.
    ApplyReward(message);
    return DeleteFromCurrentInbox(message, callback);
}

bool BundleInboxMessageModel::OnAccept(const Message &message, const Callback &callback) {
    RewardModels rewards;
    // A message without a list under "data" gives an empty list. No reward is collected then, but
    // the message is still deleted.
    for (const Value &entry : Lenient<List>(message.GenericData, "data").value_or(List())) {
        // An entry that is not a dictionary is treated as an empty one. It has no name and is
        // skipped, without holding up the other entries.
        const Dictionary reward = entry.IsDictionary() ? entry.AsDictionary() : Dictionary();
        const std::optional<std::string> name = Lenient<std::string>(reward, "name");
        // The amount is at least 1: 50 stays 50, while 0, -3 or a missing amount becomes 1.
        if (name)
            rewards.emplace_back(*name, std::max(Lenient<int32_t>(reward, "amount").value_or(1), 1));
    }
    // The message is deleted even if one reward can't be given, or the other rewards would be granted again.
    ServiceRef<IRewardService>()->ApplyAll(rewards, &RewardSources::Get().Inbox);
    return AbstractInboxMessageModel::OnAccept(message, callback);
}

// --- Lives between friends ---

bool RequestLifeInboxMessageModel::OnAccept(const Message &message, const Callback &callback) {
    AnnounceReceived(message, 1, std::string(HEARTS));
    // The answer goes to the sender of the request as an ordinary life message. The player's own
    // hearts are neither tested nor changed here.
    ServiceRef<IInboxManager>()->SendMessages(std::string(WendalInboxMessageType::LIFE), {message.fromId});
    return AbstractInboxMessageModel::OnAccept(message, callback);
}

bool RequestLifeInboxV3MessageModel::OnAccept(const Message &message, const Callback &callback) {
    // The cross-play service is optional and is told in addition. The life itself travels in the
    // message that InboxV3Manager sends, with or without that service.
    if (const ServiceRef<ICrossPlayManager> platform; platform)
        platform->SendLife();
    ServiceRef<InboxV3Manager>()->SendMessages(SendLifeMessageContent(), {message.fromId});
    AnnounceReceived(message, 1, std::string(HEARTS));
    return DeleteFromCurrentInbox(message, callback);
}

bool SendLifeInboxV3MessageModel::OnAccept(const Message &message, const Callback &callback) {
    const Hearts *hearts = PlayersHearts();
    if (!hearts)
        return false;
    // The same condition as in LifeInboxMessageModel, so both kinds of life messages wait under
    // the same explanation, which is then shown once for all of them.
    if (!NeedsLife(*hearts)) {
        ExplainThatSomeWait(LIVES_WAIT);
        return false;
    }
    // Always one life. A quantity stated in the message is not read.
    Grant({std::string(HEARTS), 1});
    AnnounceReceived(message, 1, std::string(HEARTS));
    return DeleteFromCurrentInbox(message, callback);
}

// --- Events ---

template <typename Model>
static std::vector<Model *> Quests() {
    return FindModels<Model, IQuestModelManager>();
}

// Either kind of event is enough for the special icon, but an INewMechanicsRevealQuestModel counts
// only if its portal behaviour is the cake. Only IsActive is asked here, while OpenPortals also
// looks at the remaining time.
Sprite *GrantMMBPortalInboxMessageModel::IconSprite() const {
    const bool hasCake =
        std::ranges::any_of(Quests<INewMechanicsRevealQuestModel>(),
                            [](const INewMechanicsRevealQuestModel *quest) {
                                return quest->IsActive() && quest->OpenPortalBehaviorKey() == "doubleRainbowCake";
                            }) ||
        std::ranges::any_of(Quests<ISuperRainbowCakeQuestModel>(), &IEventModel::IsActive);
    return hasCake ? superRainbowCakeSprite.Get() : AbstractInboxMessageModel::IconSprite();
}

// Opens the closed portals of the running events with this Model. Returns whether there were any.
template <typename Model>
static bool OpenPortals(void (Model::*open)()) {
    bool hasOpened = false;
    for (Model *quest : Quests<Model>()) {
        // An evergreen event needs no time left. Any other active event counts only while TimeLeft
        // is above 0.
        const bool isRunning = quest->IsActive() && (quest->IsEvergreen() || quest->TimeLeft() > 0);
        // A portal that is already open does not count as opened. If all of them are open, the
        // result is false and the message is kept for a later event.
        if (!isRunning || quest->IsPortalOpen())
            continue;
        (quest->*open)();
        hasOpened = true;
    }
    return hasOpened;
}

bool GrantMMBPortalInboxMessageModel::OnAccept(const Message &message, const Callback &callback) {
    // Stored first so that both kinds of events get their portals opened. Joining the two calls
    // with || would skip the second as soon as the first had opened one. The second call stands to
    // the left of && for the same reason.
    const bool opensBowl = OpenPortals(&INewMechanicsRevealQuestModel::DebugForceOpenPortal);
    if (!OpenPortals(&ISuperRainbowCakeQuestModel::OnInboxMessageGrantPortalOpen) && !opensBowl) {
        ExplainThatSomeWait(PORTALS_WAIT);
        return false;
    }
    return AbstractInboxMessageModel::OnAccept(message, callback);
}

void RewardInboxMessageModel::MessageRewardDataMapping::Describe(TypeDescription<MessageRewardDataMapping> type) {
    type.Fields<&MessageRewardDataMapping::messageKey, &MessageRewardDataMapping::rewardKey>();
}
void RewardInboxMessageModel::Describe(TypeDescription<RewardInboxMessageModel> type) {
    // Naming the base brings in its described fields, such as the template and the validators.
    // Each Describe therefore lists only what its own class adds.
    type.Base<AbstractInboxMessageModel>().Fields<&RewardInboxMessageModel::messageToRewardDataMap>();
}
void ConstantRewardKeyInboxMessageModel::Describe(TypeDescription<ConstantRewardKeyInboxMessageModel> type) {
    type.Base<RewardInboxMessageModel>().Fields<&ConstantRewardKeyInboxMessageModel::rewardKey>();
}
void LifeInboxMessageModel::Describe(TypeDescription<LifeInboxMessageModel> type) {
    type.Base<ConstantRewardKeyInboxMessageModel>();
}
void RRProgressInboxMessageModel::Describe(TypeDescription<RRProgressInboxMessageModel> type) {
    type.Base<ConstantRewardKeyInboxMessageModel>();
}
void RewardKeyInboxMessageModel::Describe(TypeDescription<RewardKeyInboxMessageModel> type) {
    type.Base<RewardInboxMessageModel>().Fields<&RewardKeyInboxMessageModel::messageKeyToRewardKey>();
}
void MappedRewardKeyInboxMessageModel::RewardKeyMapping::Describe(TypeDescription<RewardKeyMapping> type) {
    type.Fields<&RewardKeyMapping::messageRewardKey, &RewardKeyMapping::rewardKey>();
}
void MappedRewardKeyInboxMessageModel::Describe(TypeDescription<MappedRewardKeyInboxMessageModel> type) {
    // Only the list is described. rewardKeyDictionary is left out because OnLoaded derives it from
    // the list.
    type.Base<RewardKeyInboxMessageModel>().Fields<&MappedRewardKeyInboxMessageModel::rewardKeyMap>();
}
void RewardKeyInboxV3MessageModel::Describe(TypeDescription<RewardKeyInboxV3MessageModel> type) {
    // Adds no field of its own, since it differs from its base only in how the message is accepted
    // and deleted.
    type.Base<RewardKeyInboxMessageModel>();
}
void BundleInboxMessageModel::Describe(TypeDescription<BundleInboxMessageModel> type) {
    type.Base<AbstractInboxMessageModel>();
}
void RequestLifeInboxMessageModel::Describe(TypeDescription<RequestLifeInboxMessageModel> type) {
    type.Base<AbstractInboxMessageModel>();
}
void RequestLifeInboxV3MessageModel::Describe(TypeDescription<RequestLifeInboxV3MessageModel> type) {
    type.Base<AbstractInboxMessageModel>();
}
void SendLifeInboxV3MessageModel::Describe(TypeDescription<SendLifeInboxV3MessageModel> type) {
    type.Base<AbstractInboxMessageModel>();
}
void GrantMMBPortalInboxMessageModel::Describe(TypeDescription<GrantMMBPortalInboxMessageModel> type) {
    type.Base<AbstractInboxMessageModel>().Fields<&GrantMMBPortalInboxMessageModel::superRainbowCakeSprite>();
}

// A new model needs a line here as well as a Describe that names its direct base.
DESCRIBED_TYPE(RewardInboxMessageModel, "Tarrowby.RewardInboxMessageModel")
DESCRIBED_TYPE(ConstantRewardKeyInboxMessageModel, "Tarrowby.ConstantRewardKeyInboxMessageModel")
DESCRIBED_TYPE(LifeInboxMessageModel, "Tarrowby.LifeInboxMessageModel")
DESCRIBED_TYPE(RRProgressInboxMessageModel, "Tarrowby.RRProgressInboxMessageModel")
DESCRIBED_TYPE(RewardKeyInboxMessageModel, "Tarrowby.RewardKeyInboxMessageModel")
DESCRIBED_TYPE(MappedRewardKeyInboxMessageModel, "Tarrowby.MappedRewardKeyInboxMessageModel")
DESCRIBED_TYPE(RewardKeyInboxV3MessageModel, "Tarrowby.RewardKeyInboxV3MessageModel")
DESCRIBED_TYPE(BundleInboxMessageModel, "Tarrowby.BundleInboxMessageModel")
DESCRIBED_TYPE(RequestLifeInboxMessageModel, "Tarrowby.RequestLifeInboxMessageModel")
DESCRIBED_TYPE(RequestLifeInboxV3MessageModel, "Tarrowby.RequestLifeInboxV3MessageModel")
DESCRIBED_TYPE(SendLifeInboxV3MessageModel, "Tarrowby.SendLifeInboxV3MessageModel")
DESCRIBED_TYPE(GrantMMBPortalInboxMessageModel, "Tarrowby.GrantMMBPortalInboxMessageModel")

}
