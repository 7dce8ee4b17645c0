/*
 * Defines two local notifications, one for the start of the champions' climb and one that reminds
 * the player of golden keys still missing. CanQueue looks up the running climb and keeps a pointer
 * to it or its part; the times and the message are then taken from that pointer, so CanQueue has
 * to be called first. Without a stored model the queue time is LongAgo(), the end is empty and the
 * message falls back to a form without values. Times are built as an offset from the given now,
 * measured with DateTimeUtil's clock.
 */
#include "Game/Notifications/Kinds/BaseLocalNotification.h"

#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"

// The climb's notifications. LongAgo() stands for no notification, since none is scheduled for a time in the past.
namespace Tarrowby {

using Norvex::DateTimeUtil;
using Norvex::Services;

static DateTime LongAgo() { return DateTime::FromUnixSeconds(0); }

// Adds the time left to now: with 90,000 ms left the result is 90 seconds after now. If the part
// has already ended, the result lies before now; a missing part gives no end at all.
static std::optional<DateTime> EndOf(const IBiscaneClimbSubQuestModel *part, const DateTime &now) {
    if (!part)
        return std::nullopt;
    return now + TimeSpan::FromMilliseconds(double(part->EndTimeMs() - DateTimeUtil::GetUnixTimeInMilliseconds()));
}

// The first climb that hasn't ended, or null.
static IBiscaneClimbQuestModel *CurrentClimb() {
    const auto *quests = FindService<Norvex::IQuestModelManager>();
    if (quests)
        for (IBiscaneClimbQuestModel *climb : quests->GetQuestsByType<IBiscaneClimbQuestModel>())
            if (climb->EndTimeMs() >= DateTimeUtil::GetUnixTimeInMilliseconds())
                return climb;
    return nullptr;
}

// --- The champions' climb begins ---

class BiscaneClimbChampionStartNotification final : public BaseLocalNotification {
public:
    // Clears the pointer first, so that a part found by an earlier call can't be used once the
    // checks fail. The notification needs enough golden keys and an event with a champions' part.
    bool CanQueue() override {
        championSubQuestModel = nullptr;
        const IBiscaneClimbQuestModel *climb = BaseLocalNotification::CanQueue() ? CurrentClimb() : nullptr;
        if (climb && climb->ChampionTierCurrencyUnlocked())
            championSubQuestModel = climb->TryGetSubQuestModelOfType(BiscaneClimbSubQuestType::Champion);
        return championSubQuestModel != nullptr;
    }
    std::optional<DateTime> GetEndTime(const DateTime &now) override { return EndOf(championSubQuestModel, now); }
    DateTime GetInitialQueueTime(const DateTime &now) override {
        static auto &log = Kelvane::CommonSdk::LoggerManager::GetLogger<BiscaneClimbChampionStartNotification>();
        if (!championSubQuestModel) {
            log.Error("BiscaneClimbChampionStartNotification did not have valid championSubQuestModel when one was "
                      "expected! Cannot schedule champ climb notification");
            return LongAgo();
        }
        // Both times are in whole seconds. A start at 5,000,000 ms and a clock at 4,400 s give now
        // plus 600 seconds; a climb that has already begun gives a time in the past, so nothing is
        // scheduled.
        const DateTime result =
            now + TimeSpan::FromSeconds(championSubQuestModel->StartTimeMs() / 1000 - DateTimeUtil::GetUnixTime());
        log.Info("BiscaneClimbChampionStartNotification GetInitialQueueTime result: {0}", ToText(result));
        return result;
    }
    std::string Title() const override { return Services::Translation()->Translate("bclimb_notify_teir4Start_title"); }
    std::string Message() const override {
        const std::string_view key = "bclimb_notify_teir4Start";
        return championSubQuestModel
                   ? Services::Translation()->Translate(key, ChampionClimbStartDate(*championSubQuestModel))
                   : Services::Translation()->Translate(key);
    }
    static void Describe(TypeDescription<BiscaneClimbChampionStartNotification> type) {
        type.Base<BaseLocalNotification>();
    }

private:
    // The event that CanQueue has found, from which the notification takes its time and text.
    const IBiscaneClimbSubQuestModel *championSubQuestModel = nullptr;
};
DESCRIBED_TYPE(BiscaneClimbChampionStartNotification, "Tarrowby.BiscaneClimbChampionStartNotification")

// --- Missing golden keys ---

class BiscaneClimbKeysRemainingNotification final : public BaseLocalNotification {
public:
    // Every third window for joining a tier brings this notification.
    static constexpr int64_t NOTIF_FREQUENCY = 3;

    // The counterpart of the champions' notification: it is queued only while keys can be won and
    // are still too few, whereas the other one needs enough of them.
    bool CanQueue() override {
        biscaneClimbQuestModel = BaseLocalNotification::CanQueue() ? CurrentClimb() : nullptr;
        return biscaneClimbQuestModel && biscaneClimbQuestModel->GoldenKeysEnabled() &&
               !biscaneClimbQuestModel->ChampionTierCurrencyUnlocked();
    }
    std::optional<DateTime> GetEndTime(const DateTime &now) override { return EndOf(Tiers(), now); }
    DateTime GetInitialQueueTime(const DateTime &now) override;
    std::string Title() const override { return Services::Translation()->Translate("bclimb_notify_teir4Prog_title"); }
    std::string Message() const override;

    static void Describe(TypeDescription<BiscaneClimbKeysRemainingNotification> type) {
        type.Base<BaseLocalNotification>();
    }

private:
    const IBiscaneClimbSubQuestModel *Tiers() const {
        return biscaneClimbQuestModel
                   ? biscaneClimbQuestModel->TryGetSubQuestModelOfType(BiscaneClimbSubQuestType::Tiers)
                   : nullptr;
    }

    // The event that CanQueue has found, from which the notification takes its time and text.
    const IBiscaneClimbQuestModel *biscaneClimbQuestModel = nullptr;
};
DESCRIBED_TYPE(BiscaneClimbKeysRemainingNotification, "Tarrowby.BiscaneClimbKeysRemainingNotification")

DateTime BiscaneClimbKeysRemainingNotification::GetInitialQueueTime(const DateTime &now) {
    static auto &log = Kelvane::CommonSdk::LoggerManager::GetLogger<BiscaneClimbKeysRemainingNotification>();
    const IBiscaneClimbSubQuestModel *tiers = Tiers();
    if (!tiers) {
        log.Error("BiscaneClimbKeysRemainingNotification did not have valid biscaneClimbQuestModel when one was "
                  "expected! Cannot schedule keys remaining notification");
        return LongAgo();
    }
    const int64_t start = tiers->StartTimeMs() / 1000;
    // Finds the next multiple of the period after the start. With windows of 3,600 s the period is
    // 10,800 s; at 25,000 s after the start, 25,000 / 10,800 is 2, so the notification is due
    // 32,400 s after the start. Exactly on a multiple, the following one is taken. Windows shorter
    // than a second make the period 0, and the check then avoids a division by zero and uses the
    // start itself.
    const int64_t period = NOTIF_FREQUENCY * (tiers->OptInVal() / 1000);
    const int64_t passed = DateTimeUtil::GetUnixTime() - start;
    const int64_t due = period == 0 ? start : start + period * (passed / period + 1);
    const DateTime result = now + TimeSpan::FromSeconds(due - DateTimeUtil::GetUnixTime());
    // Keys come from won tiers, so a reminder due after the end of the tiers is dropped.
    if (due > tiers->EndTimeMs() / 1000) {
        log.Info("BiscaneClimbKeysRemainingNotification GetInitialQueueTime result: {0} is after endDate of tiers "
                 "subquestmodel, ignoring",
                 ToText(result));
        return LongAgo();
    }
    log.Info("BiscaneClimbKeysRemainingNotification GetInitialQueueTime result: {0}", ToText(result));
    return result;
}

std::string BiscaneClimbKeysRemainingNotification::Message() const {
    const auto texts = Services::Translation();
    const std::string key = "bclimb_notify_teir4Prog";
    const IBiscaneClimbSubQuestModel *champion =
        biscaneClimbQuestModel ? biscaneClimbQuestModel->TryGetSubQuestModelOfType(BiscaneClimbSubQuestType::Champion)
                               : nullptr;
    // The number of keys still needed: 3 required and 2 held give 1, which has a text of its own
    // without a number. A larger number is put into the text, and with none missing or no
    // champions' part the plain text is used.
    const int32_t missing =
        champion ? biscaneClimbQuestModel->CurrencyRequirement() - biscaneClimbQuestModel->InventoryGoldenKeysQuantity()
                 : 0;
    if (missing == 1)
        return texts->Translate(key + "_1", ChampionClimbStartDate(*champion));
    return missing > 1 ? texts->Translate(key, missing, ChampionClimbStartDate(*champion)) : texts->Translate(key);
}

}
