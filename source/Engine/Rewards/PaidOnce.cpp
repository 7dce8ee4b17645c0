#include "Engine/Rewards/PaidOnce.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Bytes.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Foundation/ProcessState.h"
#include "GameServices/Client.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/quest/QuestConstants.h"

#include <algorithm>
#include <set>

namespace Norvex {

// The sources of a currency, in the order in which prices are taken from them.
static constexpr std::string_view sources[] = {gs::currency::CurrencySource::LEGACY, gs::currency::CurrencySource::HARD,
                                               gs::currency::CurrencySource::SOFT};

static int64_t AmountIn(const Dictionary &record, std::string_view source) {
    return Lenient<int64_t>(record, source).value_or(0);
}

Dictionary WalletChange::Between(const Dictionary &before, const Dictionary &after) {
    const Dictionary changes;
    for (const auto &[currency, value] : after ? after : Dictionary()) {
        const Dictionary change;
        for (const std::string_view source : sources) {
            const int64_t amount =
                AmountIn(DictionaryAt(after, currency), source) - AmountIn(DictionaryAt(before, currency), source);
            if (amount != 0)
                change.Set(source, amount);
        }
        if (!change.IsEmpty())
            changes.Set(currency, change);
    }
    return changes;
}

void WalletChange::AddTo(const Dictionary &wallet, const Dictionary &change) {
    for (const auto &[currency, value] : change ? change : Dictionary()) {
        if (!DictionaryAt(wallet, currency))
            wallet.Set(currency, Dictionary());
        const Dictionary record = DictionaryAt(wallet, currency);
        int64_t missing = 0;
        for (const std::string_view source : sources) {
            const int64_t amount = AmountIn(record, source) + AmountIn(DictionaryAt(change, currency), source);
            missing -= std::min<int64_t>(amount, 0);
            if (amount != 0 || record.Has(source))
                record.Set(source, int32_t(std::max<int64_t>(amount, 0)));
        }
        for (const std::string_view source : sources) {
            const int64_t given = std::min(missing, AmountIn(record, source));
            missing -= given;
            if (given > 0)
                record.Set(source, int32_t(AmountIn(record, source) - given));
        }
    }
}

static Dictionary TimesBetween(const Dictionary &before, const Dictionary &after) {
    const Dictionary times;
    for (const auto &[id, timebox] : after ? after : Dictionary()) {
        const auto endIn = [id = id](const Dictionary &all) {
            return Lenient<int64_t>(DictionaryAt(all, id), "endTime").value_or(0);
        };
        if (const int64_t added = endIn(after) - std::max(endIn(before), DateTimeUtil::GetUnixTime()); added > 0)
            times.Set(id, added);
    }
    return times;
}

std::string PaidOnce::MarkOf(std::string_view kind, std::string_view id) {
    constexpr size_t length = 16;
    const Sha256Digest digest = Sha256(ByteView(reinterpret_cast<const uint8_t *>(id.data()), id.size()));
    return std::string(kind) + '/' + ToHex(digest).substr(0, length);
}

// The payments in progress, the outermost first. Each has its key from MarkOf, and the wallet as it was at its start.
static constinit ProcessWide<std::vector<std::pair<std::string, Dictionary>>> payments;

const std::string &PaidOnce::PresentMark() {
    static const std::string none;
    return payments.Get().empty() ? none : payments.Get().back().first;
}

bool PaidOnce::HasPaid(std::string_view kind, std::string_view id) {
    const auto client = Services::Client();
    const Dictionary all = client ? DictionaryAt(client->State(), STATE_KEY) : nullptr;
    return all && all.Has(MarkOf(kind, id));
}

#ifdef DEVELOPMENT_BUILD
// Reports two prizes of a quest with the same name, since the second one isn't paid. When the state tree has been
// replaced, for example by another device's, earlier names don't count.
static void ReportSecond(const Dictionary &state, const std::string &id) {
    struct Paid {
        Dictionary state;
        std::set<std::string> ids;
    };
    static constinit ProcessWide<Paid> paidHere;
    if (paidHere.Get().state != state)
        paidHere.Get() = {state, {}};
    if (!paidHere.Get().ids.insert(id).second)
        Services::GetLogger<IRewardService>().Error("Two prizes of a quest have the name {0}", id);
}
#endif

// The payment's id holds the start time of the event's round, and the number of the run in that round. So it is the
// same on each device, even if one of them has lost the quest's record of earlier rounds.
void PaidOnce::PayQuest(std::string_view questId, std::string_view part, const Action &pay) {
    using gs::quest::QuestConstants;
    const auto client = Services::Client();
    const Dictionary quests = client ? DictionaryAt(client->State(), QuestConstants::Quests) : nullptr,
                     quest = DictionaryAt(quests, questId);
    const auto round = Lenient<int64_t>(quest, QuestConstants::Round);
    const auto run = Lenient<int32_t>(quest, QuestConstants::Run);
    const std::string id = Format("{0}/{1}/{2}/{3}", questId, round.value_or(0), run.value_or(0), part);
#ifdef DEVELOPMENT_BUILD
    if (client)
        ReportSecond(client->State(), id);
#endif
    if (!HasPaid(QUEST, id))
        Pay(QUEST, id, pay);
}

static bool HasBroughtGoods(const Dictionary &paid) {
    for (const auto &[currency, change] : DictionaryAt(paid, PaidOnce::WALLET))
        for (const std::string_view source : sources)
            if (AmountIn(change.AsDictionary(), source) > 0)
                return true;
    return paid.Has(PaidOnce::TIMES);
}

void PaidOnce::Trade(std::string_view questId, const Action &trade) {
    const std::string id = Format("{0}/{1}", questId, DateTimeUtil::GetUnixTimeInMilliseconds());
    Pay(TRADE, id, trade);
    const auto client = Services::Client();
    const Dictionary all = client ? DictionaryAt(client->State(), STATE_KEY) : nullptr,
                     paid = DictionaryAt(all, MarkOf(TRADE, id));
    if (paid && HasBroughtGoods(paid))
        all.Remove(MarkOf(TRADE, id));
    else if (paid)
        paid.Set(EVENT, questId);
}

void PaidOnce::DropOldest(const Dictionary &all) {
    std::vector<std::pair<int64_t, std::string>> purchases, others;
    for (const auto &[mark, paid] : all)
        (mark.starts_with(PURCHASE) ? purchases : others)
            .emplace_back(Lenient<int64_t>(DictionaryAt(all, mark), AT).value_or(0), mark);
    for (auto *const marks : {&purchases, &others}) {
        std::ranges::sort(*marks);
        for (size_t i = 0; i + LIMIT < marks->size(); ++i)
            all.Remove((*marks)[i].second);
    }
}

void PaidOnce::Pay(std::string_view kind, std::string_view id, const Action &pay) {
    const auto client = Services::Client();
    if (!client || id.empty())
        return pay();
    constexpr std::string_view timebox = "timebox";
    const auto copyOf = [&client](std::string_view key) {
        return Value(DictionaryAt(client->State(), key)).Clone().AsDictionary();
    };
    const Dictionary before = copyOf(WALLET), timesBefore = copyOf(timebox);
    payments.Get().emplace_back(MarkOf(kind, id), before);
    const struct Entered {
        ~Entered() { payments.Get().pop_back(); }
    } entered;
    pay();
    const Dictionary state = client->State(), wallet = WalletChange::Between(before, DictionaryAt(state, WALLET)),
                     times = TimesBetween(timesBefore, DictionaryAt(state, timebox));
    // Payments can be nested. What the inner one has brought must not count for the outer one, too, so it is also added
    // to the wallet that the outer one remembers from its start.
    if (const size_t depth = payments.Get().size(); depth > 1)
        WalletChange::AddTo(payments.Get()[depth - 2].second, wallet);
    // Without an entry, PayQuest can pay the prize again. That is needed if the prize was stored in the quest's own
    // record, and another device's record has replaced that.
    if (kind == QUEST && wallet.IsEmpty() && times.IsEmpty())
        return;
    if (!DictionaryAt(state, STATE_KEY))
        state.Set(STATE_KEY, Dictionary());
    const Dictionary all = DictionaryAt(state, STATE_KEY), paid{{AT, DateTimeUtil::GetUnixTime()}, {WALLET, wallet}};
    if (!times.IsEmpty())
        paid.Set(TIMES, times);
    all.Set(PresentMark(), paid);
    DropOldest(all);
}

}
