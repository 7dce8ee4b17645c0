/*
 * Decides whether a player belongs to a cohort. The constructor collects facts about the client;
 * Evaluate computes expressions over them and the player's state, which it loads at first use and
 * then keeps. Includes compares the results with the cohort's rules and stops at the first that
 * keeps the player out. Checks have three outcomes: true, false, and nullopt where a fact is
 * missing or a rule can't be understood. An undecided check doesn't keep a player out.
 */
#include "StandIns/Backend/Administration/CohortRules.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Protocol/ClientFacts.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Players.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Lenient.h"
#include "Foundation/Numbers.h"
#include "GameServices/data/TextLists.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/system/TimeService.h"

#include <algorithm>

namespace StandIns {

using gs::data::TextsOf;

namespace {

using Truth = std::optional<bool>;
using Matcher = std::function<Truth(const Value &entry)>;

// Holds one moment for a whole evaluation, so that the engine's clock and the variable "ts" agree.
// The offset of 0 makes local time UTC.
class BackendTime final : public gs::system::TimeService {
public:
    explicit BackendTime(DateTime now) : now(now.UnixMilliseconds()) {}

    int64_t EpochMilliseconds() const override { return now; }
    int64_t TimeZoneOffsetMs() const override { return 0; }

private:
    const int64_t now;
};

struct Rule {
    // The cohort's member that holds the rule.
    std::string_view member;
    // Evaluates to the value that the rule checks.
    std::string_view expression;
};
constexpr Rule FLAGS[] = {
    {"sociallyConnected", "client.isConnected"},
    {"isPayer", "(0 + stats.purchaseStats.lifetimeDollarPurchases) > 0"},
};
// The type of the fact decides how entries are read: numbers, such as the time of installation,
// are compared with ranges like "10-20", everything else as text without regard to case.
constexpr Rule LISTS[] = {
    {"platforms", "client.device.platform"}, {"countries", "client.locale.country"},
    {"locales", "client.locale.gameLocale"}, {"deviceTypes", "client.device.model"},
    {"maxLevels", "0 + unlockedLevel"},      {"installTs", "client.installTs"},
};
// Rules for the player's statistics; amounts of money are in dollars. The first purchase and refunds have no rules, as
// the backend knows neither.
constexpr Rule STATISTICS[] = {
    {"validPurchaseAmount", "0 + stats.purchaseStats.lifetimeDollarsSpent"},
    {"averagePurchaseSize", "stats.purchaseStats.lifetimeDollarsSpent / stats.purchaseStats.lifetimeDollarPurchases"},
    {"timeSinceLastPurchaseInMillis",
     "stats.purchaseStats.lastPurchaseAt ? ts - stats.purchaseStats.lastPurchaseAt * 1000 : null"},
    {"daysSinceLastSession", "(ts / 1000 - sessions.currentStartAt) / 86400"},
    {"sessionCnt", "0 + sessions.sessionCount"},
};

// Whether the rule lets the player in. Whoever is both excluded and included stays out.
bool Allows(const Value &rule, const Matcher &matches) {
    const Dictionary lists = Data::As(rule);
    const List excluded = Lenient<List>(lists, "exclude").value_or(List());
    const List included = Lenient<List>(lists, "include").value_or(List());
    // Undecided entries count in the player's favour on both sides: only true excludes, and
    // anything but false includes. With the number 5, including "10-20" and "abc" lets the player
    // in, because "abc" can't be decided; including "10-20" alone doesn't. A missing or empty list
    // of inclusions admits everyone who isn't excluded.
    return std::ranges::none_of(excluded.Items(), [&](const Value &each) { return matches(each) == true; }) &&
           (included.IsEmpty() ||
            std::ranges::any_of(included.Items(), [&](const Value &each) { return matches(each) != false; }));
}

// Whether the number lies in the range: "10-20", "10-", "-20" or just "10". nullopt for any other text.
Truth IsInRange(std::string_view range, double number) {
    // The first dash separates the ends, and both ends belong to the range. Text without a dash is
    // both ends at once, so "10" matches just 10. A dash at the start means an open lower end, so
    // negative limits can't be written: "-5-10" leaves "5-10" as the upper end, which is no
    // number, and gives nullopt. So does "-" alone.
    const size_t dash = range.find('-');
    const std::string from = Trim(range.substr(0, dash));
    const std::string to = dash == range.npos ? from : Trim(range.substr(dash + 1));
    const std::optional<double> first = TryParse<double>(from), last = TryParse<double>(to);
    if ((!first && !from.empty()) || (!last && !to.empty()) || (!first && !last))
        return std::nullopt;
    return (!first || number >= *first) && (!last || number <= *last);
}

Truth IsListed(const Value &actual, const Value &entry) {
    if (actual.IsNull() || !entry.IsText())
        return std::nullopt;
    return actual.IsNumber() ? IsInRange(entry.AsText(), Convert<double>(actual))
                             : EqualsIgnoringCase(entry.AsText(), Convert<std::string>(actual));
}

// The condition is {"from": 1, "to": 5}, or has only one of these.
Truth IsWithin(const Value &actual, const Value &condition) {
    if (!actual.IsNumber() || !condition.IsDictionary())
        return std::nullopt;
    const double number = Convert<double>(actual);
    // Both limits are inclusive: {"from": 1, "to": 5} holds for 5 and not for 6. An empty
    // condition holds for any number. Members are checked in their order, so a limit that isn't
    // met gives false before a later unknown member could give nullopt.
    for (const auto &[name, limit] : condition.AsDictionary()) {
        if ((name != "from" && name != "to") || !limit.IsNumber())
            return std::nullopt;
        if (name == "from" ? number < Convert<double>(limit) : number > Convert<double>(limit))
            return false;
    }
    return true;
}

// Makes versions comparable part by part, as numbers: "1.10" comes after "1.9". Zeros at the end
// are dropped, so "1.2.0" equals "1.2". A part that isn't a number counts as 0.
std::vector<int64_t> VersionNumbers(std::string_view version) {
    std::vector<int64_t> numbers;
    for (const std::string &part : Split(version, '.'))
        numbers.push_back(TryParse<int64_t>(part).value_or(0));
    while (!numbers.empty() && numbers.back() == 0)
        numbers.pop_back();
    return numbers;
}

Truth IsVersion(const Value &actual, const Value &entry) {
    if (!actual.IsText())
        return std::nullopt;
    const auto compare = [&](const Value &wanted) {
        return VersionNumbers(actual.AsText()) <=> VersionNumbers(wanted.AsText());
    };
    // Plain text asks for exactly this version; a dictionary asks for comparisons by sign.
    if (entry.IsText())
        return compare(entry) == 0;
    if (!entry.IsDictionary())
        return std::nullopt;
    constexpr std::pair<std::string_view, bool (*)(std::partial_ordering)> signs[] = {
        {"=", std::is_eq}, {"<", std::is_lt}, {"<=", std::is_lteq}, {">", std::is_gt}, {">=", std::is_gteq}};
    // All comparisons must hold, which allows ranges: {">=": "1.2", "<": "2"} is true for "1.10"
    // and false for "2.0", which equals "2".
    for (const auto &[name, wanted] : entry.AsDictionary()) {
        const auto *sign = std::ranges::find(signs, name, [](const auto &each) { return each.first; });
        if (sign == std::end(signs) || !wanted.IsText())
            return std::nullopt;
        if (!sign->second(compare(wanted)))
            return false;
    }
    return true;
}

}

CohortRules::CohortRules(Frame &frame, const std::string &player)
    : frame(frame), player(player), client(frame.Get<ClientFacts>().Description(player)) {
    // Without a description of the client, no facts are added either, and the dictionary stays
    // empty.
    if (!client)
        return;
    if (Players &players = frame.Get<Players>(); players.Exists(player))
        client.Set("installTs", players.FirstSeen(player).UnixMilliseconds());
    // Must come after the members are initialized, as Identifier reads the player.
    client.Set("isConnected", frame.Get<Accounts>().IsConnected(Identifier("playerIds")));
}

// Takes the plural and the singular of each kind. Any kind that isn't named here gives the
// player's own id, and a device without the wanted value gives empty text.
std::string CohortRules::Identifier(std::string_view kind) const {
    if (kind == "devices" || kind == "deviceId")
        return Lenient<std::string>(DictionaryAt(client, "device"), "id").value_or("");
    if (kind == "ostrels" || kind == "ostrel")
        return Lenient<std::string>(DictionaryAt(client, "device"), "ostrel").value_or("");
    if (kind != "playerIds" && kind != "playerId")
        return player;
    // The social id "pid123" gives "123"; one without this prefix gives empty text.
    const std::string socialId = frame.Get<PlayerStates>().SocialIdOf(player);
    return socialId.starts_with("pid") ? socialId.substr(3) : "";
}

// Evaluates without the process-wide log, which belongs to the game.
std::optional<Value> CohortRules::Evaluate(std::string_view expression) {
    // Loaded once per object, so all rules of a check see the same state even if the player goes
    // on playing. The fallback OrNewcomers covers players without a stored tree.
    if (PlayerStates &states = frame.Get<PlayerStates>(); !state)
        state = states.OrNewcomers(states.Tree(player));
    // Errors in parsing and in evaluating both end as nullopt, so one broken expression doesn't
    // stop the whole check.
    try {
        const BackendTime time(frame.Now());
        gs::expr::Engine engine(time);
        engine.load(gs::expr::EngineParser().parse(expression));
        return engine.evaluate(*state, {{"client", client}, {"ts", time.EpochMilliseconds()}}, false);
    } catch (const Error &) {
        return std::nullopt;
    }
}

// An expression that can't be evaluated counts as met, in line with the other undecided checks,
// and so does an empty list.
bool CohortRules::AreAllMet(const std::vector<std::string> &expressions) {
    return std::ranges::all_of(expressions, [&](const std::string &expression) {
        const std::optional<Value> answer = Evaluate(expression);
        return !answer || gs::expr::Engine::toBoolean(*answer);
    });
}

bool CohortRules::Includes(const Dictionary &cohort) {
    // Binding copies the fact into the matcher, which therefore outlives the temporary it was made
    // from. The fact is also evaluated just once for all entries of a rule.
    const auto listMatcher = [](const Value &actual) { return std::bind_front(IsListed, actual); };
    const auto rangeMatcher = [](const Value &actual) { return std::bind_front(IsWithin, actual); };
    for (const auto &[member, expression] : FLAGS) {
        // Only true in the cohort asks for something; false doesn't demand the opposite. The
        // player fails only if the fact is definitely false.
        if (ValueAt(cohort, member) == Value(true) && Fact(expression) == Value(false))
            return false;
    }
    for (const auto &[member, expression] : LISTS) {
        if (const Value rule = ValueAt(cohort, member); !rule.IsNull() && !Allows(rule, listMatcher(Fact(expression))))
            return false;
    }
    // The expressions bring units together: "ts" is in milliseconds, the state's times are in
    // seconds. With ts = 172,800,000 and a session start of 86,400, daysSinceLastSession is
    // (172,800 - 86,400) / 86,400 = 1.
    for (const auto &[member, expression] : STATISTICS) {
        if (const Value rule = ValueAt(cohort, member); !rule.IsNull() && !Allows(rule, rangeMatcher(Fact(expression))))
            return false;
    }
    if (!Allows(ValueAt(cohort, "appVersions"), std::bind_front(IsVersion, Fact("client.version.app"))))
        return false;
    for (const auto &[name, property] : Lenient<Dictionary>(cohort, "customCohortProperties").value_or(Dictionary())) {
        const Dictionary rule = Data::As(property);
        const std::string expression = Lenient<std::string>(rule, "expression").value_or("");
        // A property without an expression uses its own name as one.
        const Value actual = Fact(expression.empty() ? name : expression);
        // Both rules must let the player in. For a fact that is text, the entries of "numProperty"
        // are undecided and so don't stand in the way.
        if (!Allows(ValueAt(rule, "strProperty"), listMatcher(actual)) ||
            !Allows(ValueAt(rule, "numProperty"), rangeMatcher(actual)))
            return false;
    }
    return AreAllMet(TextsOf(ValueAt(cohort, "expressions")));
}

}
