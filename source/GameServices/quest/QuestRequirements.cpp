/*
 * Evaluates what quest definitions express: the conditions to unlock, complete and expire a quest,
 * its variables, progress and rewards. An expression is compiled once, kept until the definitions
 * change, and run on a player's state together with local values. EvalLocals stores a quest's
 * variables in its record, where the checks for completion and expiry and the progress find them
 * as those local values. GetReward comes last in a quest's run: it reads the rewards of a
 * Completed quest and moves it to RewardsGranted.
 */
#include "Foundation/LastHeardTime.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/data/Data.h"
#include "GameServices/expr/Parser.h"
#include "GameServices/expr/ValueText.h"
#include "GameServices/quest/DefaultQuestManager.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/system/SystemServices.h"

namespace gs::quest {

namespace {

// Stands in place of an expression in a quest that promotes another game: the player must have played that game.
constexpr std::string_view installedWord = "installed";

// A bool decides by itself, whatever the target. Results that are neither bool nor number are
// never enough.
bool IsMet(const Value &result, std::optional<int64_t> target) {
    if (result.Is<bool>())
        return result.Get<bool>();
    if (!result.IsNumber())
        return false;
    // Odd, but definitions depend on it: without a target, a number of one of these types is never enough.
    if (!target && (result.Is<int64_t>() || result.Is<uint64_t>() || result.Is<float>()))
        return false;
    // Compared as integers, since a double can't hold every 64-bit value exactly. The target is
    // known to be set here, as the check above has returned otherwise.
    if (result.Is<int64_t>())
        return result.Get<int64_t>() >= *target;
    // The remaining number types need at least 1 if there is no target, so a double of 0.5 fails
    // and 1.0 passes.
    return Convert<double>(result) >= double(target.value_or(1));
}

bool ContainsAll(const Dictionary &globalData, const Dictionary &wanted) {
    // Since nothing wanted counts as not met, a requirement with neither "eval" nor "contains"
    // never holds.
    if (!wanted || wanted.IsEmpty())
        return false;
    for (const auto &[key, path] : wanted) {
        const Dictionary container = DictionaryAt(globalData, key);
        // The text is tried as a plain key first, then as a path into the container.
        if (!container || !(container.Has(expr::TextOf(path)) || data::Data::Has(container, expr::TextOf(path))))
            return false;
    }
    return true;
}

template <typename T>
T PercentOf(T value, int64_t target) {
    // The target is converted first, so the division isn't one of integers: 3 of 4 gives 75, and 9
    // of 4 is held at 100. A target of 0 counts as 1 to avoid dividing by zero.
    return std::clamp<T>(value / T(target != 0 ? target : 1), 0, 1) * 100;
}

Value ScaledToPercent(const Value &value, int64_t target) {
    if (value.Is<float>())
        return PercentOf(value.Get<float>(), target);
    // A bool becomes 0 or 1 before scaling, while a value such as a text is passed on unchanged.
    return value.IsNumber() || value.Is<bool>() ? PercentOf(Convert<double>(value), target) : value;
}

std::string LabelOf(const Dictionary &requirement, const Value &value) {
    const std::string format = Lenient<std::string>(requirement, "label").value_or("{0}% done.");
    if (value.Is<float>())
        return Format(format, value.Get<float>());
    return value.Is<double>() ? Format(format, value.Get<double>()) : Format(format, expr::TextOf(value));
}

// Replaces escape sequences: \n, \t and the like, \xHH and \uHHHH. Any other character after a backslash stands for
// itself.
std::string WithoutEscapes(std::string_view text) {
    // The two strings match by position and must stay aligned: "n" is at index 4 in the first, and
    // the line feed at index 4 in the second.
    constexpr std::string_view letters = "abefnrtv", meanings = "\a\b\x1b\f\n\r\t\v";
    std::string plain;
    for (size_t at = 0; at < text.size(); ++at) {
        // A backslash at the very end has nothing to escape and is kept.
        if (text[at] != '\\' || at + 1 == text.size()) {
            plain += text[at];
        } else if (const char letter = text[++at]; letter == 'x' || letter == 'u') {
            const size_t digits = letter == 'x' ? 2 : 4;
            char32_t code = 0;
            for (const uint8_t byte : FromHex(text.substr(at + 1, digits)))
                code = code << 8 | byte;
            AppendCharacter(plain, code);
            // Skips the digits; the loop's own step then moves on to the character after them.
            at += digits;
        } else {
            plain += letters.find(letter) != letters.npos ? meanings[letters.find(letter)] : letter;
        }
    }
    return plain;
}

}

expr::ExpressionEvaluator &DefaultQuestManager::compiled(std::string_view text) {
    auto found = compiledExpressions.find(text);
    // If parsing throws, nothing is stored, so a broken expression throws again at each use. The
    // reference returned must not be kept past reconfigureQuests, which clears the cache.
    if (found == compiledExpressions.end())
        found = compiledExpressions.try_emplace(std::string(text), parser.parse(text)).first;
    return found->second;
}

// Returns null both for no text and for a broken one, so progress can leave out a requirement
// where the checks, which call compiled directly, would throw.
expr::ExpressionEvaluator *DefaultQuestManager::ParseRequirement(const std::optional<std::string> &text) {
    try {
        return text ? &compiled(*text) : nullptr;
    } catch (const Error &) {
        logger.Warn("Error in parsing expression: {0}", *text, std::current_exception());
        return nullptr;
    }
}

Dictionary DefaultQuestManager::ParseComparator(const Dictionary &requirement) {
    const std::optional<std::string> text = Lenient<std::string>(requirement, "eval");
    if (!text)
        return nullptr;
    // The longer signs must come first: ">" would split "coins>=10" into "coins" and "=10",
    // whereas ">=" gives "coins" and "10".
    for (const std::string_view sign : {"<=", ">=", "==", ">", "<"})
        if (const size_t at = text->find(sign); at != text->npos)
            return {{"value", text->substr(0, at)}, {"compOp", sign}, {"compVal", text->substr(at + sign.size())}};
    // An empty dictionary means that "eval" has no comparison, unlike the null above for no "eval"
    // at all.
    return {};
}

Value DefaultQuestManager::EvalValue(expr::ExpressionEvaluator &evaluator, const Dictionary &globalData,
                                     const Dictionary &localData) {
    const Dictionary locals = localData ? localData : Dictionary();
    locals.Set(QuestConstants::Timestamp, LastHeardTime::Now());
    return evaluator.evaluate(globalData, locals);
}

void DefaultQuestManager::EvalLocals(const std::string &id, const Dictionary &stateData, bool isXPromo,
                                     const Dictionary &localData) {
    const Dictionary configured = DictionaryAt(GetQuestConfig(id), QuestConstants::Vars), record = GetQuestState(id);
    if (!configured || !record || !stateData)
        return;
    // A dictionary of its own, so the caller's local data isn't changed. The variables can use the
    // time and that data, but not each other's new values.
    const Dictionary locals{{QuestConstants::Timestamp, LastHeardTime::Now()}};
    if (localData)
        data::Data::AddAll(locals, localData);

    const Dictionary values;
    for (const auto &[name, variable] : configured) {
        const Value value = compiled(data::Data::Get<std::string>(variable, "value")).evaluate(stateData, locals);
        // Variables that don't come out as numbers are left out of the record.
        if (value.IsNumber())
            values.Set(name, value);
    }
    // The variables are about to be replaced, so the count that CheckRecurrence wrote is saved
    // from the old ones. An absent count compares as less than 1 and is skipped.
    const auto count = Lenient<int64_t>(DictionaryAt(record, QuestConstants::Vars), QuestConstants::RecurrenceCount);
    if (count >= 1)
        values.Set(QuestConstants::RecurrenceCount, *count);
    record.Set(isXPromo ? QuestConstants::XPromoVars : QuestConstants::Vars, values);
}

// --- Requirements ---

bool DefaultQuestManager::ParseAndEvalReq(const Dictionary &requirement, const Dictionary &globalData,
                                          const Dictionary &localData) {
    const std::optional<std::string> text = Lenient<std::string>(requirement, "eval");
    // Here the word is no expression: it holds as soon as there is a state of the other game to
    // pass in.
    if (text == installedWord)
        return bool(globalData);
    return EvalReqs(requirement, text ? &compiled(*text) : nullptr, globalData, localData);
}

bool DefaultQuestManager::EvalReqs(const Dictionary &requirement, expr::ExpressionEvaluator *evaluator,
                                   const Dictionary &globalData, const Dictionary &localData) {
    const Dictionary locals = localData ? localData : Dictionary();
    // This writes into the caller's dictionary. In the checks for completion and expiry that is
    // the record's own variables, so the time stays there, and progressValue's expressions can
    // read it.
    locals.Set(QuestConstants::Timestamp, LastHeardTime::Now());
    if (!evaluator)
        return ContainsAll(globalData, DictionaryAt(requirement, "contains"));
    if (sessionStore)
        locals.Set("session", sessionStore);
    const Value result = evaluator->evaluate(globalData, locals);
    // Taken out again because the locals may be the record's variables, which are part of the
    // player's data.
    locals.Remove("session");
    return IsMet(result, Lenient<int64_t>(requirement, "target"));
}

bool DefaultQuestManager::CheckUnlockedRequirements(const std::string &id, const Dictionary &stateData) {
    const Dictionary definition = GetQuestConfig(id);
    const Dictionary unlock = DictionaryAt(definition, QuestConstants::Unlock);
    if (unlock && !ParseAndEvalReq(unlock, stateData, nullptr))
        return false;
    const Dictionary rule = DictionaryAt(definition, QuestConstants::Recurrence);
    // With both an unlock condition and a recurrence, both must hold; with neither, the quest
    // doesn't unlock here. The wait is tested first, so no dates are expanded while it lasts.
    return rule ? !IsWaitingForTime(definition) && CheckRecurrence(id, rule).has_value() : bool(unlock);
}

bool DefaultQuestManager::CheckCompletionRequirements(const std::string &id, const Dictionary &stateData) {
    const Dictionary requirements = DictionaryAt(GetQuestConfig(id), QuestConstants::Completion);
    const Dictionary record = GetQuestState(id);
    if (!requirements || !record || !stateData)
        return false;
    // Variables evaluated for another game take precedence over the quest's usual ones.
    const Dictionary ofOtherGame = DictionaryAt(record, QuestConstants::XPromoVars);
    const Dictionary variables = ofOtherGame ? ofOtherGame : DictionaryAt(record, QuestConstants::Vars);
    // Every requirement must hold, so a "completion" dictionary without entries counts as met.
    for (const auto &[name, requirement] : requirements)
        if (!ParseAndEvalReq(data::Data::As(requirement), stateData, variables))
            return false;
    return true;
}

bool DefaultQuestManager::CheckExpireRequirements(const std::string &id, const Dictionary &stateData) {
    const Dictionary definition = GetQuestConfig(id), record = GetQuestState(id);
    const Dictionary requirement = DictionaryAt(definition, QuestConstants::Expiration);
    if (!requirement || !record)
        return false;
    // Lets the expiry condition use "recurrenceStart". Between occurrences nothing is added, so
    // the start of the last one stays in the record and the quest can still expire by it.
    if (const Dictionary occurrence = GetLocalDataForRecurrence(definition, id))
        data::Data::AddAll(variablesOf(record), occurrence);
    return ParseAndEvalReq(requirement, stateData, DictionaryAt(record, QuestConstants::Vars));
}

bool DefaultQuestManager::IsManualCompletion(const std::string &id) {
    return Lenient<bool>(GetQuestConfig(id), QuestConstants::ManualComplete).value_or(false);
}

Dictionary DefaultQuestManager::GetCompletionUState(const std::string &id) {
    const Dictionary definition = GetQuestConfig(id);
    if (!definition)
        return nullptr;
    const std::optional<std::string> gameId = otherGameOf(definition);
    // Null as long as there is no state for the other game, which CheckCompletionRequirements
    // treats as not met.
    return gameId ? DictionaryAt(xPromoUserStates, *gameId) : userState();
}

// --- Progress ---

Dictionary DefaultQuestManager::progressOf(const std::string &id, bool isRaw) {
    const Dictionary definition = GetQuestConfig(id);
    const Dictionary requirements = DictionaryAt(definition, QuestConstants::Completion);
    // Null means that the quest is unknown or lacks its record; a quest without requirements gets
    // an empty dictionary instead.
    if (!definition || (requirements && !GetQuestState(id)))
        return nullptr;
    const Dictionary progress;
    for (const auto &[name, entry] : requirements ? requirements : Dictionary()) {
        const Dictionary requirement = data::Data::As(entry);
        if (const std::optional<Value> value = progressValue(id, requirement, isRaw))
            progress.Set(name, Dictionary{{"label", LabelOf(requirement, *value)}, {"progress", *value}});
    }
    return progress;
}

std::optional<Value> DefaultQuestManager::progressValue(const std::string &id, const Dictionary &requirement,
                                                        bool isRaw) {
    const Dictionary record = GetQuestState(id);
    // Expressions are only evaluated for a quest under way, unless raw values are asked for.
    // Otherwise a quest with its rewards taken shows 100 and a Locked one 0.
    if (!isRaw && stateOf(record) != QuestState::InProgress && stateOf(record) != QuestState::AbleToComplete)
        return IsCompleted(id) ? 100 : 0;

    std::optional<std::string> text = Lenient<std::string>(requirement, "progress");
    // The condition itself can serve as progress: a comparison gives a bool, which without a
    // target becomes 0 or 100.
    if (!text)
        text = Lenient<std::string>(requirement, "eval");
    const bool isXPromo = otherGameOf(GetQuestConfig(id)).has_value();
    const Dictionary stateData = GetCompletionUState(id);
    if (text == installedWord)
        return isXPromo && stateData ? 100 : 0;
    expr::ExpressionEvaluator *const evaluator = ParseRequirement(text);
    if (!evaluator)
        return std::nullopt;
    // A missing "progress" and "eval", or a broken one, has already led to no value, and
    // progressOf then leaves out the entry.
    const Value value = evaluator->evaluate(
        stateData, DictionaryAt(record, isXPromo ? QuestConstants::XPromoVars : QuestConstants::Vars));
    return isRaw ? value : ScaledToPercent(value, Lenient<int64_t>(requirement, "target").value_or(1));
}

// --- Rewards ---

Dictionary DefaultQuestManager::GetReward(const std::string &id) {
    const Dictionary definition = GetQuestConfig(id), record = GetQuestState(id);
    if (!definition || stateOf(record) != QuestState::Completed)
        return nullptr;
    Dictionary rewards = nullptr;
    try {
        rewards = rewardsFrom(definition);
        record.Remove(QuestConstants::Unpaid);
    } catch (const Error &) {
        logger.Warn("rewards and/or rewardsVersion have not been defined in quest config for quest {0}", id,
                    std::current_exception());
        // The quest counts as rewarded, though its rewards can't be read. This mark lets it return to Completed once
        // they can.
        record.Set(QuestConstants::Unpaid, true);
    }
    // Remembers which version was paid, for canBePaidNow to compare with later definitions.
    record.Set(QuestConstants::RewardsVersion,
               Lenient<int32_t>(definition, QuestConstants::RewardsVersion).value_or(0));
    try {
        // The state changes before the rewards are handed out, so a second call finds the quest no
        // longer Completed and gets null.
        ChangeState(id, QuestState::RewardsGranted);
        Update();
    } catch (...) {
        // The caller doesn't get the rewards, so the quest goes back to Completed and they can still be taken.
        record.Set(QuestConstants::State, QuestState::Completed);
        throw;
    }
    return rewards;
}

bool DefaultQuestManager::canBePaidNow(const std::string &id) {
    const Dictionary definition = GetQuestConfig(id), record = GetQuestState(id);
    // A missing version counts as 0 on both sides. A quest paid at version 1 can be paid again
    // once its definition says 2, or any other number.
    if (Lenient<int32_t>(record, QuestConstants::RewardsVersion).value_or(0) !=
        Lenient<int32_t>(definition, QuestConstants::RewardsVersion).value_or(0))
        return true;
    if (!record.Has(QuestConstants::Unpaid))
        return false;
    try {
        // The rewards are thrown away here; what matters is whether reading them throws.
        rewardsFrom(definition);
        return true;
    } catch (const Error &) {
        return false;
    }
}

Dictionary DefaultQuestManager::rewardsFrom(const Dictionary &definition) {
    // A definition without rewards gives an empty dictionary, not an error, so GetReward doesn't
    // mark such a quest as unpaid.
    const Dictionary rewards;
    if (const Dictionary defined = DictionaryAt(definition, QuestConstants::Rewards))
        for (const auto &[key, reward] : defined)
            rewards.Set(key, rewardFrom(reward.AsDictionary(), definition));
    return rewards;
}

Dictionary DefaultQuestManager::rewardFrom(const Dictionary &reward, const Dictionary &definition) {
    // The reward's own fields serve if it has no source or the source yields nothing.
    if (const Dictionary found = rewardFromSource(reward, definition))
        return found;
    const bool isOldFormat = reward.Has("value");
    if (isOldFormat)
        logger.Warn("Old format in reward was detected: {0}", reward);
    // An old reward with a "value" of 5 comes out with an "amount" of 5, so callers see one form
    // only.
    return {{"type", reward["type"]},
            {"amount", reward[isOldFormat ? "value" : "amount"]},
            {"data", ValueAt(reward, "data")}};
}

Dictionary DefaultQuestManager::rewardFromSource(const Dictionary &reward, const Dictionary &definition) {
    const std::optional<std::string> source = Lenient<std::string>(reward, "source");
    if (!source)
        return nullptr;
    // With "useExpr" the source is an expression on the player's state, with the quest's
    // definition as its local values. Otherwise it is a path into that state, and null if nothing
    // is there.
    const Dictionary found = data::Data::As(Lenient<bool>(reward, "useExpr").value_or(false)
                                                ? compiled(WithoutEscapes(*source)).evaluate(userState(), definition)
                                                : data::Data::Opt<Value>(userState(), *source, nullptr));
    if (found && found.Has("value")) {
        logger.Warn("Old format in custom reward source was detected: {0}", found);
        // Brings the old key to the form that GetReward returns, as rewardFrom passes this
        // dictionary on unchanged.
        found.Set("amount", found["value"]);
        found.Remove("value");
    }
    return found;
}

}
