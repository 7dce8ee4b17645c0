/*
 * Works out which modifications and A/B tests apply to a player, and turns their actions into one
 * list of changes to the live configuration. The configuration calls VariantOf for a player. That
 * gathers the adjustments in order of priority, takes the deltas from their actions and stores a
 * fingerprint of the choice in the database. Snapshot goes the other way and rebuilds a
 * configuration from a stored fingerprint, without a player. An adjustment without approved
 * actions stands for the latest version of its record, and both directions rely on this.
 */
#include "StandIns/Backend/Administration/LiveAdjustments.h"

#include "StandIns/Backend/Administration/CohortRules.h"

#include "CommonSdk/Data/Data.h"
#include "Foundation/Bytes.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "GameServices/data/TextLists.h"

#include <algorithm>

// No function here throws because of a wrong record, since that would end the requests of all players.
namespace StandIns {

using gs::data::TextsOf;

namespace {

constexpr std::string_view LIVE_SET = AdministeredResources::Production;

// The result of Find is dereferenced unchecked, so the name must be that of an existing kind.
const ResourceKind &KindNamed(std::string_view name) { return *ResourceKind::Find(name); }

bool Holds(const std::vector<std::string> &texts, std::string_view text) {
    return std::ranges::find(texts, text) != texts.end();
}

// The modifications or tests that a device group blocks, allows and forces.
struct Marks {
    // The device group is null for a player who is in none.
    Marks(const Dictionary &deviceGroup, std::string_view kind)
        : blocked(TextsOf(ValueAt(DictionaryAt(deviceGroup, "blocked"), kind))),
          allowed(GroupsAt(DictionaryAt(deviceGroup, "allowed"), kind)),
          forced(GroupsAt(DictionaryAt(deviceGroup, "forced"), kind)) {}

    // Returns the ids of the marked tests or modifications as keys. A test's value is the group that its players get.
    // Modifications come as a mere list of ids, so their values are empty.
    static Dictionary GroupsAt(const Dictionary &marked, std::string_view kind) {
        // Only the handle is const, so Set still fills the dictionary. A list ["m1", "m2"] becomes
        // the keys "m1" and "m2".
        const Dictionary groups;
        for (const std::string &id : TextsOf(ValueAt(marked, kind)))
            groups.Set(id, "");
        const Dictionary given = DictionaryAt(marked, kind);
        return given ? given : groups;
    }

    // These ids are fetched along with the live records, so that testers also get records that
    // aren't live. Blocked ids aren't needed here, since they only take records away.
    List Named() const {
        const List ids;
        for (const Dictionary &marked : {allowed, forced}) {
            for (const auto &[id, group] : marked)
                ids.Add(id);
        }
        return ids;
    }

    const std::vector<std::string> blocked;
    const Dictionary allowed, forced;
};

// Empty if the player is in none.
std::string GroupOfPlayer(const Dictionary &test, const CohortRules &rules) {
    // The test chooses which of the player's ids is hashed. Without that id there is no bucket, so
    // the player is in no group.
    const std::string identifier = rules.Identifier(Lenient<std::string>(test, "modulusIdentifier").value_or(""));
    const Dictionary groups = DictionaryAt(test, "groups");
    if (identifier.empty() || !groups)
        return "";
    const int32_t bucket = LiveAdjustments::BucketOf(test, identifier);
    for (const auto &[name, value] : groups) {
        const Dictionary group = value.IsDictionary() ? value.AsDictionary() : nullptr;
        const Value ranges = ValueAt(DictionaryAt(group, "modulusResults"), "ranges");
        for (const Value &each : ranges.IsList() ? ranges.AsList() : List()) {
            const Dictionary range = each.IsDictionary() ? each.AsDictionary() : nullptr;
            // Both ends belong to the range: with 0 to 49 and 50 to 99, bucket 50 is in the
            // second. An empty optional is less than any number, so a range without "start" is
            // open downwards, while one without "end" fits no bucket. If ranges overlap, the first
            // group wins.
            if (Lenient<int32_t>(range, "start") <= bucket && bucket <= Lenient<int32_t>(range, "end"))
                return std::string(name);
        }
    }
    return "";
}

}

LiveAdjustments::LiveAdjustments(Frame &frame) : Service(frame), resources(frame.Get<AdministeredResources>()) {
    database.Define("CREATE TABLE IF NOT EXISTS fingerprints(id TEXT PRIMARY KEY, record JSON)");
    // The bound function keeps a pointer to this service, which must therefore live for as long as
    // the configuration calls it.
    frame.Get<LiveConfiguration>().SetVariants(std::bind_front(&LiveAdjustments::VariantOf, this));
}

LiveConfiguration::Variant LiveAdjustments::VariantOf(const std::string &player) {
    // Spares the reading of the player's rules when no record could apply anyway.
    if (!resources.HasLiveOrMarked(LIVE_SET))
        return {};
    CohortRules rules(frame, player);
    // Cohorts can't be judged before the client has described itself, so until then the player
    // gets the unchanged configuration.
    const std::vector<Adjustment> adjustments = rules.AreKnown() ? AdjustmentsFor(rules) : std::vector<Adjustment>();
    if (adjustments.empty())
        return {};
    const List names;
    for (const Adjustment &adjustment : adjustments)
        names.Add(Lenient<std::string>(adjustment.record, "name").value_or(""));
    // The deltas are limited to the actions meant for this player, but the fingerprint lists every
    // adjustment chosen, even one whose actions are all for others.
    return {DeltasOf(adjustments, &rules), RememberFingerprint(adjustments), names};
}

// A player has at most one device group: the first that lists any of his ids.
Dictionary LiveAdjustments::DeviceGroupOf(const CohortRules &rules) {
    for (const Dictionary &group : resources.All(LIVE_SET, KindNamed("deviceGroups"))) {
        for (const char *kind : {"ostrels", "playerIds", "clientIds", "devices"}) {
            // A missing id is skipped, or else a blank entry in a group would match every player
            // without such an id.
            if (const std::string id = rules.Identifier(kind); !id.empty() && Holds(TextsOf(ValueAt(group, kind)), id))
                return group;
        }
    }
    return nullptr;
}

bool LiveAdjustments::AreCohortsMet(const Dictionary &record, CohortRules &rules) {
    const std::vector<std::string> ids = TextsOf(ValueAt(record, "cohorts"));
    // A cohort that no longer exists counts as not met. It shuts everybody out if all cohorts are
    // required, but does no harm under "OR" if another one is met.
    const auto isMet = [&](const std::string &id) {
        const Dictionary cohort = resources.Find(LIVE_SET, KindNamed("cohorts"), id);
        return cohort && rules.Includes(cohort);
    };
    const bool isAnyEnough = ValueAt(record, "cohortPolicy") == Value("OR");
    // The check for an empty list comes first because any_of is false for it, which would exclude
    // everybody under "OR".
    return ids.empty() || (isAnyEnough ? std::ranges::any_of(ids, isMet) : std::ranges::all_of(ids, isMet));
}

int32_t LiveAdjustments::BucketOf(const Dictionary &test, std::string_view identifier) {
    // At least 1, since the remainder below would otherwise divide by zero.
    const int32_t modulus = std::max(Lenient<int32_t>(test, "modulus").value_or(100), 1);
    // The salt goes into the hash, so tests with different salts divide the same players
    // differently.
    const std::string salt = Lenient<std::string>(test, "modulusSalt").value_or("");
    const Sha256Digest digest = Sha256(salt + std::string(identifier));
    // Reads the first four bytes with the highest first. Bytes 0, 0, 1, 5 give 261, which is
    // bucket 61 for a modulus of 100. The number is unsigned so that a high first byte can't make
    // the bucket negative. Any change here would move players to other groups.
    const uint32_t number = uint32_t(digest[0]) << 24 | digest[1] << 16 | digest[2] << 8 | digest[3];
    return int32_t(number % uint32_t(modulus));
}

LiveAdjustments::Adjustment LiveAdjustments::ApprovedOr(const ResourceKind &kind, const Dictionary &present) {
    const Dictionary approved = resources.Approved(LIVE_SET, kind, present["id"].AsText());
    // An approved record comes with its actions as approved. Without an approval, the actions stay
    // null and DeltasOf looks up the latest ones.
    return approved ? Adjustment{approved["record"].AsDictionary(), approved["actions"].AsDictionary()}
                    : Adjustment{present};
}

std::vector<LiveAdjustments::Adjustment> LiveAdjustments::AdjustmentsFor(CohortRules &rules) {
    const Dictionary deviceGroup = DeviceGroupOf(rules);
    std::vector<Adjustment> adjustments;
    for (const char *kind : {"modifications", "abtests"}) {
        const Marks marks(deviceGroup, kind);
        for (const Dictionary &present : resources.LiveOrNamed(LIVE_SET, KindNamed(kind), marks.Named())) {
            const std::string id = Lenient<std::string>(present, "id").value_or("");
            const bool isForced = marks.forced.Has(id);
            // Testers whose device group allows or forces a record get its latest version, all
            // others the approved one.
            Adjustment adjustment =
                isForced || marks.allowed.Has(id) ? Adjustment{present} : ApprovedOr(KindNamed(kind), present);
            const Dictionary &record = adjustment.record;
            // Blocking wins even over forcing. The release state is that of the latest record, so
            // a change of state needs no approval to take effect, whereas the cohorts are those of
            // the version being applied.
            if (Holds(marks.blocked, id) || !ReleaseStates::IsTestable(ReleaseStates::Of(present)) ||
                !(isForced || AreCohortsMet(record, rules)))
                continue;
            // Compared as a string_view, since comparing two char pointers would compare
            // addresses.
            if (kind == std::string_view("abtests")) {
                std::string &group = adjustment.group;
                // A group given by the device group takes precedence over the one from the
                // player's bucket.
                group = Lenient<std::string>(isForced ? marks.forced : marks.allowed, id)
                            .value_or(GroupOfPlayer(record, rules));
                // Drops a test for a player who is in none of its groups, and one whose marked
                // group isn't in this version of the test.
                if (const Dictionary groups = DictionaryAt(record, "groups"); !groups || !groups.Has(group))
                    continue;
            }
            adjustments.push_back(std::move(adjustment));
        }
    }
    // Ascending, because later changes win. A record without a priority counts as 0. The sort is
    // stable, so of a modification and a test that both have priority 5, the test comes later and
    // wins.
    std::ranges::stable_sort(
        adjustments, {}, [](const Adjustment &each) { return Lenient<int64_t>(each.record, "priority").value_or(0); });
    return adjustments;
}

List LiveAdjustments::DeltasOf(const std::vector<Adjustment> &adjustments, CohortRules *rules) {
    const List deltas;
    for (const auto &[record, approvedActions, group] : adjustments) {
        // A test keeps its actions in the player's group, a modification in the record itself. An
        // empty group marks a modification.
        const Dictionary source = group.empty() ? record : DictionaryAt(DictionaryAt(record, "groups"), group);
        for (const std::string &id : TextsOf(ValueAt(source, "actions"))) {
            const Dictionary action = approvedActions ? DictionaryAt(approvedActions, id)
                                                      : resources.Find(LIVE_SET, KindNamed("actions"), id);
            // The delta is checked first, so the player's rules are evaluated only for actions
            // that change the configuration.
            if (const Value delta = DeltaOf(action); !delta.IsNull() && (!rules || IsFor(action, *rules)))
                deltas.Add(delta);
        }
    }
    return deltas;
}

Value LiveAdjustments::DeltaOf(const Dictionary &action) {
    const Dictionary inputs = DictionaryAt(DictionaryAt(action, "template"), "templateInputs");
    return ValueAt(action, "type") == Value("configChange") ? ValueAt(inputs, "deltas") : Value();
}

// Whether the delta is valid, which is tried on an empty tree. Indices may lie far beyond the end of a list, as the
// configuration's own lists may be that long.
static bool CanApply(const List &delta) {
    try {
        Data::ApplyDeltaInPlace({}, Data::Clone(delta));
        return true;
    } catch (const Error &) {
        return false;
    }
}

void LiveAdjustments::CheckDeltaOf(const Dictionary &action) {
    const Value delta = DeltaOf(action);
    // An action without deltas passes. IsDelta has to come before CanApply, which needs a list.
    if (!delta.IsNull() && !(IsDelta(delta) && CanApply(delta.AsList())))
        throw Seed::Fault("Its \"deltas\" must be a list such as [[\"game.maxEpisodes\", 9]]",
                          {"template", "templateInputs", "deltas"});
}

bool LiveAdjustments::IsFor(const Dictionary &action, CohortRules &rules) {
    const std::string id = Lenient<std::string>(action, "linkedSubpopulationId").value_or("");
    if (id.empty())
        return true;
    // An action linked to a subcohort that doesn't exist is for nobody, not for everybody.
    const Dictionary subcohort = resources.Find(LIVE_SET, KindNamed("subpopulations"), id);
    return subcohort && rules.AreAllMet(TextsOf(ValueAt(subcohort, "expressions")));
}

std::string LiveAdjustments::RememberFingerprint(const std::vector<Adjustment> &adjustments) {
    const List modifications, present;
    const Dictionary tests;
    for (const auto &[record, approvedActions, group] : adjustments) {
        // Listed so that Snapshot knows which records to take in their latest version. As part of
        // the hashed text, it also keeps the fingerprint apart from that of the approved versions.
        if (!approvedActions)
            present.Add(record["id"]);
        if (group.empty())
            modifications.Add(record["id"]);
        else
            tests.Set(record["id"].AsText(), group);
    }
    const Dictionary fingerprint{{"mods", modifications}, {"abtests", tests}};
    if (!present.IsEmpty())
        fingerprint.Set("present", present);
    // The id is a hash of the choice, so it must be computed before "id" and the URL are added.
    // Two players with the same modifications and test groups get the same id. Contents of the
    // records aren't hashed, so editing one doesn't change the id.
    const std::string id = ToHex(Md5(Json::Stringify(fingerprint)));
    fingerprint.Set("id", id);
    fingerprint.Set("snapshotUrl",
                    Format("{0}/administration/{1}/config/snapshots/{2}", frame.Address(), LIVE_SET, id));
    // The same id means the same choice, so an existing row can stay as it is.
    database.Run("INSERT OR IGNORE INTO fingerprints VALUES(?, ?)", {id, fingerprint});
    return id;
}

Dictionary LiveAdjustments::Fingerprint(std::string_view id) {
    return database.Cell("SELECT record FROM fingerprints WHERE id = ?", {id}).AsDictionary();
}

Dictionary LiveAdjustments::Snapshot(const Dictionary &fingerprint) {
    std::vector<Adjustment> adjustments;
    const std::vector<std::string> present = TextsOf(ValueAt(fingerprint, "present"));
    const auto add = [&](const ResourceKind &kind, std::string_view id, std::string_view group) {
        const Dictionary record = resources.Find(LIVE_SET, kind, id);
        // A record deleted since then is left out of the snapshot.
        if (!record)
            return;
        adjustments.push_back(Holds(present, id) ? Adjustment{record} : ApprovedOr(kind, record));
        adjustments.back().group = group;
    };
    for (const std::string &id : TextsOf(fingerprint["mods"]))
        add(KindNamed("modifications"), id, "");
    for (const auto &[id, group] : fingerprint["abtests"].AsDictionary())
        add(KindNamed("abtests"), id, group.AsText());
    // There is no player to judge, so actions limited to a subcohort are included too.
    return frame.Get<LiveConfiguration>().TreeWith(DeltasOf(adjustments, nullptr));
}

BACKEND_SERVICE(LiveAdjustments)

}
