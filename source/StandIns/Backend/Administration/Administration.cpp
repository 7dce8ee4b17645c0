/*
 * Serves the web interface through which producers list, edit, move and approve the administered
 * records. The constructor ties paths to handlers, and each request first passes the checks of the
 * key and the environment in OnPath. A handler then finds the kind and the record, which refuse
 * with 404 what doesn't exist, and checks the new content before AdministeredResources stores it.
 * Records travel in an envelope with their id and address, and requests carry their content in
 * "data" likewise.
 */
#include "StandIns/Backend/Administration/Administration.h"

#include "StandIns/Backend/Administration/LiveAdjustments.h"
#include "StandIns/Backend/Administration/ResourceFilter.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Bytes.h"
#include "Foundation/Lenient.h"
#include "Foundation/Numbers.h"
#include "Foundation/Uri.h"
#include "GameServices/data/TextLists.h"

#include <algorithm>

namespace StandIns {

using gs::data::TextsOf;

// Only an absent parameter gets the default; one that is present is parsed.
static int64_t NumberInQuery(const Request &request, const char *key, int64_t otherwise) {
    const std::optional<std::string> text = request.Query(key);
    return text ? Parse<int64_t>(*text) : otherwise;
}

Administration::Administration(Frame &frame) : Service(frame), resources(frame.Get<AdministeredResources>()) {
    // Binds the handler to this service, so that OnPath can call it with just the request and the
    // environment.
    const auto on = [this](std::string_view method, std::string_view path, auto handler) {
        OnPath(method, path, std::bind_front(handler, this));
    };
    on("POST", "{kind}", &Administration::Create);
    on("GET", "{kind}", &Administration::List);
    on("GET", "{kind}/{id}", &Administration::Read);
    // Both methods share a handler, which looks at the request's method to tell a replacement from
    // a patch.
    on("PUT", "{kind}/{id}", &Administration::Update);
    on("PATCH", "{kind}/{id}", &Administration::Update);
    on("DELETE", "{kind}/{id}", &Administration::Delete);
    on("PUT", "{kind}/{id}/state", &Administration::Move);
    // Paths with a fixed part may fit the general patterns as well: "qa/actions" and "apiKeys/me"
    // also have the form "{kind}/{id}". They count on how the frame chooses between matching
    // paths.
    on("GET", "qa/{kind}", &Administration::List);
    on("GET", "qa/{kind}/{id}", &Administration::Read);
    on("POST", "games/{game}/changes/push", &Administration::PushChanges);
    on("GET", "config/fingerprints/{id}", &Administration::ReadFingerprint);
    on("GET", "config/snapshots/{id}", &Administration::ReadFingerprint);
    // The id is the part of Author after the colon: "a:b" would give "b". Without a colon, find()
    // returns npos, and npos + 1 is 0, so the whole text would be the id.
    OnPath("GET", "apiKeys/me", [&frame](const Request &, const std::string &) {
        const int64_t start = frame.FirstStart().UnixMilliseconds();
        return Answer::OfJson(Dictionary{{"id", Author.substr(Author.find(':') + 1)},
                                         {"name", "Workbench"},
                                         {"description", "Drawn by the backend"},
                                         {"tags", Foundation::List()},
                                         {"createdAt", start},
                                         {"updatedAt", start},
                                         {"updatedBy", "backend"}});
    });
    OnPath("GET", "crmActions", [this](const Request &, const std::string &environment) {
        // The namespace is needed, since in this class List alone means the handler.
        const Foundation::List actions;
        for (const Dictionary &action : resources.All(environment, *ResourceKind::Find("actions"))) {
            // Only a true in the action's metadata counts; a missing member or another value
            // leaves the action out.
            if (ValueAt(DictionaryAt(action, "metadata"), "isCrm") == Value(true))
                actions.Add(Dictionary{
                    {"id", action["id"]}, {"name", ValueAt(action, "name")}, {"type", ValueAt(action, "type")}});
        }
        return Answer::OfJson(Dictionary{{"actions", actions}});
    });
}

std::string Administration::Key() {
    if (const Value kept = frame.Kept("administrationKey"); !kept.IsNull())
        return std::string(kept.AsText());
    // Doesn't use the seeded random values, since one more draw would change all later ones.
    std::array<uint8_t, 32> drawn;
    FillRandom(drawn);
    // Handed to SetKey before it is returned, since OnPath asks for the key at each request and
    // has to get the same one again.
    SetKey(ToBase64(drawn));
    return ToBase64(drawn);
}

void Administration::OnPath(std::string_view method, std::string_view path, Handler handler) {
    frame.OnPath(method, "/administration/{environment}/" + std::string(path),
                 [this, handler = std::move(handler)](const Request &request) {
                     // The key is checked before the environment, so a request with a wrong key
                     // gets 401 even if its environment doesn't exist. The comparison takes
                     // constant time, so that its duration doesn't tell how much of a key was
                     // right.
                     if (!EqualInConstantTime(request.Header("x-api-key"), Key()))
                         throw Refusal(401, "The API key is wrong");
                     return handler(request, resources.CheckedEnvironment(request.arguments.at("environment")));
                 });
}

// The content must be a dictionary: a "data" that is missing, a text or a list is refused alike.
Dictionary Administration::Payload(const Request &request) {
    const Value payload = ValueAt(request.JsonBody(), "data");
    if (!payload.IsDictionary())
        throw Refusal(400, "The body has no \"data\"");
    return payload.AsDictionary();
}

Dictionary Administration::Envelope(const Dictionary &record, const std::string &address) {
    return {{"id", record["id"]}, {"href", address}, {"data", record}};
}

const ResourceKind &Administration::KindOf(const Request &request) {
    const ResourceKind *kind = ResourceKind::Find(request.arguments.at("kind"));
    if (!kind)
        throw Refusal(404, "There is no such kind of resources");
    return *kind;
}

// An unknown kind is refused before the id is looked up, both with 404.
Dictionary Administration::Existing(const Request &request, const std::string &environment) {
    const Dictionary record = resources.Find(environment, KindOf(request), request.arguments.at("id"));
    if (!record)
        throw Refusal(404, "There is no such resource");
    return record;
}

static std::string AddressOf(Frame &frame, const ResourceKind &kind, const Dictionary &record,
                             std::string_view environment) {
    // The id is escaped because it becomes one segment of the path, where a "/" in it would start
    // another. The address is the general one, even for a record that was read through a path with
    // "qa".
    return Format("{0}/administration/{1}/{2}/{3}", frame.Address(), environment, kind.name,
                  Uri::EscapeDataString(record["id"].AsText()));
}

Answer Administration::AnswerWith(const ResourceKind &kind, const Dictionary &record, const std::string &environment) {
    return Answer::OfJson(Envelope(record, AddressOf(frame, kind, record, environment)));
}

// Expects the record as it would be stored, and throws at the first fault. An update must have set
// the id before, since the comparison of device groups needs it.
void Administration::Check(const std::string &environment, const ResourceKind &kind, const Dictionary &record) {
    if (const Value name = ValueAt(record, "name"); name.IsNull() || name.AsText().empty())
        throw Refusal(400, "It needs a name");
    if (kind.name == "actions")
        LiveAdjustments::CheckDeltaOf(record);
    if (kind.name != "deviceGroups")
        return;
    // Compares each list only with the same list of the other groups. If one group has the client
    // ids 1 and 2, a new one with 2 and 3 is refused because of 2, but 2 among its player ids
    // would pass.
    for (const Dictionary &other : resources.All(environment, kind)) {
        for (const char *list : {"clientIds", "devices", "ostrels", "playerIds"}) {
            const std::vector<std::string> taken = TextsOf(ValueAt(other, list));
            for (const std::string &identifier : TextsOf(ValueAt(record, list))) {
                // A group that is being updated is skipped, or it would clash with its own stored
                // version. A new group has no id yet and so is compared with all.
                if (ValueAt(record, "id") != other["id"] && std::ranges::find(taken, identifier) != taken.end())
                    throw Refusal(409, Format("{0} is in another device group", identifier));
            }
        }
    }
}

Answer Administration::Create(const Request &request, const std::string &environment) {
    const ResourceKind &kind = KindOf(request);
    const Dictionary record = kind.Checked(Payload(request));
    // Add() assigns the id. Without one, Check() treats the record as different from all that are
    // stored.
    record.Remove("id");
    Check(environment, kind, record);
    return AnswerWith(kind, resources.Add(environment, kind, record, Author), environment);
}

// Without a limit, or with one below 0, lists all records. A path with "/qa/" leads only to those that QA works on.
Answer Administration::List(const Request &request, const std::string &environment) {
    const ResourceKind &kind = KindOf(request);
    const ResourceFilter::IsMember isMember = [&](std::string_view name) { return kind.HasMember(name); };
    const ResourceFilter filter(request.Query("query").value_or(""), isMember);
    // The same handler serves both paths, so the path itself has to tell them apart.
    const bool isForQa = request.path.ends_with("/qa/" + std::string(kind.name));

    std::vector<Dictionary> found = resources.All(environment, kind);
    // Drops what the query doesn't admit. For QA, the state must begin with "QA", which covers
    // QAApproved too.
    std::erase_if(found, [&](const Dictionary &record) {
        return !filter.Admits(record) || (isForQa && !ReleaseStates::Of(record).starts_with("QA"));
    });
    SortResources(found, request.Query("order").value_or(""), isMember);

    // An offset below 0 counts as 0. Cast to size_t, it would become a huge number and skip
    // everything.
    const int64_t offset = std::max<int64_t>(NumberInQuery(request, "offset", 0), 0);
    const int64_t limit = NumberInQuery(request, "limit", -1);
    const Foundation::List page;
    // Of 5 records, an offset of 2 and a limit of 2 give those at 2 and 3. A limit of 0 gives an
    // empty page, and so does an offset past the end.
    for (size_t i = size_t(offset); i < found.size() && (limit < 0 || page.Count() < size_t(limit)); ++i)
        page.Add(Envelope(found[i], AddressOf(frame, kind, found[i], environment)));
    // The total counts all matches and not just this page, so a client can tell whether more
    // follow.
    return Answer::OfJson(Dictionary{{"total", int64_t(found.size())}, {"data", page}});
}

Answer Administration::Read(const Request &request, const std::string &environment) {
    return AnswerWith(KindOf(request), Existing(request, environment), environment);
}

// A patch keeps the members that it doesn't name.
Answer Administration::Update(const Request &request, const std::string &environment) {
    const ResourceKind &kind = KindOf(request);
    const Dictionary present = Existing(request, environment);
    // A patch of {"name": "B"} starts from the present record and changes only the name. A PUT
    // starts from nothing, so what it leaves out is gone, except for the members that
    // AdministeredResources::Change restores.
    const Dictionary record = request.method == "PATCH" ? present : Dictionary();
    for (const auto &[member, value] : kind.Checked(Payload(request)))
        record.Set(member, value);
    const std::string id = request.arguments.at("id");
    // Set after the content was copied, so the id in the path wins over one in the body.
    record.Set("id", id);
    Check(environment, kind, record);
    return AnswerWith(kind, resources.Change(environment, kind, id, record, Author), environment);
}

Answer Administration::Delete(const Request &request, const std::string &environment) {
    const ResourceKind &kind = KindOf(request);
    // Read before the removal, since the answer shows the record that was deleted. An unknown id
    // thus gets 404 even for a kind that can't be deleted.
    const Dictionary record = Existing(request, environment);
    if (!kind.IsDeletable())
        throw Refusal(405, "Resources of this kind can't be deleted, since others may refer to them");
    resources.Remove(environment, kind, request.arguments.at("id"));
    return AnswerWith(kind, record, environment);
}

Answer Administration::Move(const Request &request, const std::string &environment) {
    const ResourceKind &kind = KindOf(request);
    const Dictionary record = Existing(request, environment);
    const std::string state = RequiredText(Payload(request), "state");
    // Kinds without states are refused here as well. Steps that need an approval are left to
    // PushChanges.
    if (!kind.HasState() || !ReleaseStates::MayMove(ReleaseStates::Of(record), state))
        throw Refusal(409, "It can't be moved to that state, or only by an approval");
    return AnswerWith(kind, resources.Move(environment, kind, request.arguments.at("id"), state, Author), environment);
}

// Approves the pending changes that the request lists, or all if it lists none. With "default": false in the request's
// "roots", it approves nothing.
Answer Administration::PushChanges(const Request &request, const std::string &environment) {
    const Dictionary payload = Payload(request);
    // The ids under "modifications" are compared with pending records of every kind, whatever the
    // name suggests.
    const std::vector<std::string> wanted = TextsOf(ValueAt(DictionaryAt(payload, "overrideObjects"), "modifications"));
    const Foundation::List approved;
    // Pending() returns a finished list, so the approvals in the loop can't disturb it.
    for (const auto &[kind, record] : resources.Pending(environment)) {
        const std::string id(record["id"].AsText());
        const bool isWanted = wanted.empty() || std::ranges::find(wanted, id) != wanted.end();
        // Only an explicit false holds the approval back; without "roots" or "default" it goes
        // ahead.
        if (isWanted && ValueAt(DictionaryAt(payload, "roots"), "default") != Value(false)) {
            resources.Approve(environment, *kind, id, Author);
            approved.Add(id);
        }
    }
    // This id serves only the answer and isn't stored here.
    const std::string push = frame.NewId();
    const std::string address = Format("{0}/console/{1}/home/pending_changes", frame.Address(), environment);
    // The envelope is doubled: "data" holds the push with its own id, address and "data", and the
    // approved ids are in that inner one.
    return Answer::OfJson(
        Envelope({{"id", push}, {"href", address}, {"data", Dictionary{{"approved", approved}}}}, address));
}

// The environment "staging" has no fingerprints, since nobody plays in it.
Answer Administration::ReadFingerprint(const Request &request, const std::string &environment) {
    LiveAdjustments &adjustments = frame.Get<LiveAdjustments>();
    // For staging the null leads to the same 404 as an unknown id.
    const Dictionary fingerprint = environment == AdministeredResources::Production
                                       ? adjustments.Fingerprint(request.arguments.at("id"))
                                       : nullptr;
    if (!fingerprint)
        throw Refusal(404, "There is no such fingerprint");
    // Both paths name a fingerprint by its id. The one for snapshots answers with the snapshot
    // itself, without an envelope.
    if (Contains(request.path, "/snapshots/"))
        return Answer::OfJson(adjustments.Snapshot(fingerprint));
    return Answer::OfJson(Envelope(fingerprint, frame.Address() + request.path));
}

BACKEND_SERVICE(Administration)

}
