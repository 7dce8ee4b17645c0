/*
 * Describes with word lists which members each kind of record may hold, and with a table which
 * steps lead from one release state to the next. The checks of members look at the lists of one
 * kind first and then at those of COMMON, so a kind needs to list only what is special to it. The
 * release states share STEPS: MayMove() sees just the steps that need no approval, Approved() just
 * those that do. The tables are constant, so the methods can be called in whatever order.
 */
#include "StandIns/Backend/Administration/ResourceKind.h"

#include "Foundation/Errors.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace StandIns {

namespace {

// Adjacent literals are joined with nothing between them, so a list that goes on in a further line
// needs a blank at the start of that line. Otherwise two names would merge into one word that
// matches neither. Find() hands out pointers into this table.
constexpr ResourceKind KINDS[] = {
    {.name = "actions",
     .page = "adjustments/actions/",
     .texts = "type linkedSubpopulationId",
     .lists = "tags",
     .trees = "metadata template"},
    {.name = "modifications",
     .page = "adjustments/mods/",
     .texts = "state cohortPolicy",
     .numbers = "priority",
     .lists = "actions tags cohorts"},
    {.name = "abtests",
     .page = "segmentation/ab_test/",
     .texts = "state hypothesis successCriteria keyMetric cohortPolicy testIdentifier modulusIdentifier modulusSalt",
     .numbers = "priority modulus",
     .lists = "tags cohorts",
     .trees = "includeAbTests excludeAbTests groups"},
    {.name = "deviceGroups",
     .page = "device_groups/",
     .lists = "tags clientIds devices ostrels playerIds",
     .trees = "forced allowed blocked"},
    {.name = "cohorts",
     .page = "segmentation/cohorts/",
     .flags = "sociallyConnected isPayer",
     .lists = "tags expressions graphQlProperties",
     .trees =
         "platforms appVersions countries locales deviceTypes maxLevels installTs customCohortProperties"
         " firstPurchaseAmount validPurchaseAmount validNetPurchaseAmount averagePurchaseSize"
         " averageDaysPerPurchase daysSinceLastSession timeSinceFirstPurchaseInMillis timeSinceLastPurchaseInMillis"
         " sessionCnt"},
    {.name = "subpopulations",
     .page = "segmentation/subcohorts?subCohortId=",
     .lists = "tags expressions",
     .trees = "metadata"},
    {.name = "triggers", .page = "triggers/", .texts = "crmId", .lists = "tags", .trees = "platforms"},
};
// Has neither a name nor a page and stands outside KINDS, so Find() and All() don't return it.
constexpr ResourceKind COMMON = {.texts = "id gameId name description createdBy updatedBy",
                                 .numbers = "createdAt updatedAt"};

// Compares whole words: "tag" is not found in "tags cohorts".
bool HasWord(std::string_view words, std::string_view wanted) {
    while (!words.empty()) {
        const std::string_view word = words.substr(0, words.find(' '));
        if (word == wanted)
            return true;
        // The last word has no blank after it, so the step is limited to what is left: "tags
        // cohorts" loses 5 characters, then 7 rather than 8.
        words.remove_prefix(std::min(words.size(), word.size() + 1));
    }
    return false;
}

bool IsListOfTexts(const Value &value) {
    // An empty list passes, too.
    return value.IsList() && std::ranges::all_of(value.AsList().Items(), &Value::IsText);
}

// Returns the type that the value should have, or an empty text if it has the right one. Returns null for an unknown
// member.
const char *LackOf(const ResourceKind &kind, std::string_view member, const Value &value) {
    // The lists are searched in this order and the first hit decides, so within a kind a name
    // belongs in one list only.
    if (HasWord(kind.texts, member))
        return value.IsText() ? "" : "a text";
    if (HasWord(kind.numbers, member))
        return value.IsInteger() ? "" : "an integer";
    if (HasWord(kind.flags, member))
        return value.Is<bool>() ? "" : "true or false";
    if (HasWord(kind.lists, member))
        return IsListOfTexts(value) ? "" : "a list of texts";
    return HasWord(kind.trees, member) ? "" : nullptr;
}

struct Step {
    std::string_view from, to;
    bool needsApproval = false;
};
// Each of the four Pending states has exactly one step that needs an approval, and the other
// states have none. Approved() relies on this, since it returns the first one it finds. Only
// PendingRelease also has a step back without an approval.
constexpr Step STEPS[] = {
    {"Setup", "QA"},
    {"QA", "Setup"},
    {"QA", "QAApproved"},
    {"QAApproved", "QA"},
    {"QAApproved", "PendingRelease"},
    {"PendingRelease", "QAApproved"},
    {"PendingRelease", "Released", true},
    {"Released", "PendingRemove"},
    {"Released", "PendingHotfix"},
    {"PendingHotfix", "Released", true},
    {"PendingRemove", "Removed", true},
    {"Removed", "PendingRerelease"},
    {"PendingRerelease", "Released", true},
};

}

std::span<const ResourceKind> ResourceKind::All() { return KINDS; }

const ResourceKind *ResourceKind::Find(std::string_view name) {
    const auto *found = std::ranges::find(KINDS, name, &ResourceKind::name);
    return found == std::end(KINDS) ? nullptr : found;
}

bool ResourceKind::HasMember(std::string_view member) const {
    // The null value given here has no fitting type in most lists, but then the result is a text
    // such as "an integer", which is still not a null pointer. Only the pointer counts, not what
    // the text says.
    return LackOf(*this, member, {}) || LackOf(COMMON, member, {});
}

// The views point into the texts of the kind and of COMMON and copy nothing. The kind's own
// members come first: for triggers these are crmId, tags and platforms, followed by id, gameId and
// the other common ones.
std::vector<std::string_view> ResourceKind::Members() const {
    std::vector<std::string_view> members;
    for (const ResourceKind *const kind : {this, &COMMON})
        for (std::string_view words : {kind->texts, kind->numbers, kind->flags, kind->lists, kind->trees})
            while (!words.empty()) {
                members.push_back(words.substr(0, words.find(' ')));
                words.remove_prefix(std::min(words.size(), members.back().size() + 1));
            }
    return members;
}

Dictionary ResourceKind::Checked(const Dictionary &record) const {
    const Dictionary checked;
    for (const auto &[member, value] : record) {
        const char *own = LackOf(*this, member, value);
        // COMMON is asked only if the kind itself doesn't know the member.
        const char *lack = own ? own : LackOf(COMMON, member, value);
        if (!lack)
            continue;
        // Null is accepted for each known member, whatever its type. A modification with
        // {"priority": null, "foo": 1} keeps the priority and loses foo, while {"priority":
        // "high"} throws.
        if (*lack && !value.IsNull())
            throw FormatError(Format("\"{0}\" must be {1}", member, lack));
        checked.Set(member, value.Clone());
    }
    return checked;
}

std::string ReleaseStates::Of(const Dictionary &record) {
    const Value *state = record.Find("state");
    // A state that is not a text counts as none.
    return state && state->IsText() ? std::string(state->AsText()) : "";
}

// Only these two are ruled out, so an empty or unknown state counts as testable.
bool ReleaseStates::IsTestable(std::string_view state) { return state != "Setup" && state != "Removed"; }

bool ReleaseStates::MayMove(std::string_view from, std::string_view to) {
    // Staying in the same state is allowed even if STEPS doesn't know it. PendingRelease may go
    // back to QAApproved, but not on to Released, since that step needs an approval.
    return from == to || std::ranges::any_of(STEPS, [&](const Step &step) {
               return step.from == from && step.to == to && !step.needsApproval;
           });
}

std::string_view ReleaseStates::Approved(std::string_view state) {
    for (const Step &step : STEPS) {
        if (step.from == state && step.needsApproval)
            return step.to;
    }
    return {};
}

}
