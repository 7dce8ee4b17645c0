/*
 * Updates a device group in steps that run one after another as futures. MarkingUpdate looks up
 * the marked items and the group, then the items to block, writes both into the group and sends
 * it. If a game client is running, FingerprintPolling then asks it for its configuration until the
 * fingerprint changes or the attempts run out, and the group is compared with the new fingerprint.
 * The steps share the manager's artifacts, which hold the outcome by name and the hash of the last
 * complete update. Both helper objects live only as long as pending callbacks hold them.
 */
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/configuration/Configuration.h"

// Gives a tester's device group the modifications and A/B tests that he has marked for it, and waits for the running
// game to get them.
namespace LevelEditor {

using GroupPtr = std::shared_ptr<TavroDeviceGroup>;
using ClientPtr = std::shared_ptr<gs::Client>;
using gs::configuration::ClientPollConfigResult;

// Fractions of a millisecond are cut off: 0.5 seconds give 500, 0.0019 seconds give 1.
static int64_t ToMilliseconds(float seconds) { return int64_t(seconds * 1000); }

static void Tell(const ProgressCallback &progress, const std::string &line) {
    if (progress)
        progress(line);
}

// The state of one update of a device group. Nothing reaches the group before all lookups have succeeded.
class PexlarTavroManager::MarkingUpdate : public std::enable_shared_from_this<MarkingUpdate> {
public:
    // The marking is copied and its hash taken here, so later edits by the caller affect neither
    // this update nor the hash stored at its end.
    MarkingUpdate(std::shared_ptr<PexlarTavroManager> manager, const PexlarDeviceGroupMarking &marking,
                  const std::string &groupName, bool skipFinalSync, const ProgressCallback &progress, int32_t timeoutMs)
        : manager(std::move(manager)), marking(marking), groupName(groupName), skipFinalSync(skipFinalSync),
          progress(progress), timeoutMs(timeoutMs), hash(marking.GetHashCode()) {}

    // The checks run before any request. A disabled marking or an empty name clears the artifacts
    // through Fail, while an unchanged marking uses Failed and keeps them, as they still describe
    // the last update.
    ResultFuture Run() {
        if (!marking.enabled)
            return Fail("Device group marking is not enabled");
        if (groupName.empty())
            return Fail("Device group name is empty; please create one from Pexlar or Debug Widget");
        // The stored hash comes only from an update that left no item out, so an equal hash means
        // that the same marking has already been sent in full.
        if (hash == manager->artifacts.prevMarkingsHash)
            return Failed("Device group marking has no changes; skipping update");
        const ResultFuture outcome = FindMarked()
                                         ->Then(Step(&MarkingUpdate::TakeMarked))
                                         ->Then(Step(&MarkingUpdate::TakeBlocked))
                                         ->Then(Step(&MarkingUpdate::Finish));
        // Turns an exception from any of the steps into an ordinary failure, which also clears the
        // artifacts.
        return outcome->Recover([self = shared_from_this()](const std::exception_ptr &error) {
            return self->Fail("Tavro update failed; " + MessageOf(error));
        });
    }

private:
    using NextStep = ResultFuture (MarkingUpdate::*)(const PexlarError &last);

    // Wraps a step, so that it is skipped once an earlier step has failed.
    std::function<ResultFuture(const PexlarError &last)> Step(NextStep step) {
        // The wrapper holds the update by a shared pointer, as nothing else may own it once Run
        // has returned. An earlier error is handed on unchanged, so its message reaches the
        // caller.
        return [self = shared_from_this(), step](const PexlarError &last) {
            return last.NoError() ? (self.get()->*step)(last) : Completed(last);
        };
    }
    // Also drops the artifacts, which may be half filled at this point. Use Failed directly where
    // they should survive.
    ResultFuture Fail(const std::string &message) {
        manager->artifacts.Clear();
        return Failed(message);
    }
    ResultFuture FailLookup(const PexlarError &result) {
        return Fail("Tavro update failed; " + (result.data.IsText() ? std::string(result.data.AsText()) : ""));
    }
    ResultFuture Nothing() { return Completed({}); }

    ResultFuture Lookup(const ResourceKind &kind, const std::optional<std::string> &query,
                        const std::vector<std::string> &blacklist = {}) {
        // Without a query there is no request, and the result is a success without data. MapIn
        // later reads that as an empty map.
        if (!query)
            return Nothing();
        return manager->CollectResources(kind, *query,
                                         {.limit = largestLookup, .blacklist = blacklist, .timeoutMs = timeoutMs});
    }

    // Starts the lookups for modifications, A/B tests and the group together. With nothing marked
    // the update still goes on, since sending the group with empty lists is what removes earlier
    // markings.
    ResultFuture FindMarked() {
        std::string mods, tests, text = "Updating Markings for Device Group '" + groupName + "'...";
        const std::optional<std::string> modsQuery = marking.QueryString(true, mods);
        const std::optional<std::string> testsQuery = marking.QueryString(false, tests);
        text += modsQuery ? "\n Mods: " + mods : "";
        text += testsQuery ? "\n Tests: " + tests : "";
        text += modsQuery || testsQuery ? "" : "\n No mods or tests to activate; Clear all";
        Tell(progress, text);
        // The order matters: TakeMarked reads the modifications from found[0], the tests from
        // found[1] and the group from found[2].
        return Await({Lookup(ResourceKind::Of<TavroModification>(), modsQuery),
                      Lookup(ResourceKind::Of<TavroABTest>(), testsQuery),
                      manager->GetDeviceGroup(groupName, timeoutMs)});
    }
    ResultFuture Await(const std::vector<ResultFuture> &lookups) {
        // Returns no error even if a lookup has failed, so that the next step always runs. That
        // step has to check the entries of found itself.
        return ResultsOf(lookups)->Then([self = shared_from_this()](const std::vector<PexlarError> &results) {
            self->found = results;
            return PexlarError();
        });
    }

    ResultFuture TakeMarked(const PexlarError &) {
        // The group is checked first, so a missing group is reported even if another lookup has
        // failed too.
        group = found[2].data.UnboxShared<TavroDeviceGroup>();
        if (!group)
            return Fail("Device group not found: " + groupName);
        for (const int each : {0, 1})
            if (!found[each].NoError())
                return FailLookup(found[each]);
        // Copied now, because the Await at the end of this step replaces found with the results of
        // the next lookups.
        modsToActivate = MapIn(found[0]);
        testsToActivate = MapIn(found[1]);

        // Finds what to block: everything but the activated items, whose names serve as the
        // blacklist. If blocking is off, the query is empty and nothing gets blocked. An item that
        // is later left out because of its state is on the blacklist too, so it ends up neither
        // allowed nor blocked.
        const auto others = [this](const ResourceKind &kind, bool areBlocked, const ResourceMap &activated) {
            std::vector<std::string> names;
            for (const auto &[name, resource] : activated)
                names.push_back(name);
            return Lookup(kind, areBlocked ? std::optional<std::string>(BLOCK_ALL_QUERY) : std::nullopt, names);
        };
        return Await({others(ResourceKind::Of<TavroModification>(), marking.modsBlockAll, modsToActivate),
                      others(ResourceKind::Of<TavroABTest>(), marking.abTestsBlockAll, testsToActivate)});
    }
    static ResourceMap MapIn(const PexlarError &result) {
        const ResourceMap *const map = result.data.Unbox<ResourceMap>();
        return map ? *map : ResourceMap();
    }

    ResultFuture TakeBlocked(const PexlarError &) {
        // Here found holds two entries, the modifications and the tests to block. If either lookup
        // failed, the update stops, rather than sending a group that blocks only a part.
        for (const PexlarError &result : found)
            if (!result.NoError())
                return FailLookup(result);
        const ResourceMap modsToBlock = MapIn(found[0]), testsToBlock = MapIn(found[1]);
        if (!modsToBlock.empty() || !testsToBlock.empty())
            Tell(progress, Format("Blocking {0} mods and {1} AB Tests", modsToBlock.size(), testsToBlock.size()));
        // Changes only the local copy of the group. If it returns a problem, the half-filled group
        // is never sent, and Fail drops the artifacts.
        const std::string problem = SetMarkingsInDeviceGroup(modsToBlock, testsToBlock);
        return problem.empty() ? SendGroup() : Fail(problem);
    }

    // The payload is the group as the service has it now, or null if the service has refused it.
    ResultFuture SendGroup() {
        using Reply = std::shared_ptr<const Tavro::Response<TavroDeviceGroup>>;
        // The update may remove earlier markings from the group, so their hash is no longer valid.
        manager->artifacts.ClearPrevMarkingsHash();
        // A reply without data is passed on as a success with a null payload. Finish recognizes a
        // refused update by that.
        const auto send = [self = shared_from_this()](ITavroService &service) {
            return service.UpdateDeviceGroup(self->group, self->timeoutMs)->Then([](const Reply &reply) {
                PexlarError result;
                if (reply && reply->Data)
                    result.data = Value::Box(GroupPtr(reply->Data));
                return result;
            });
        };
        return manager->Request(send)->Then([self = shared_from_this()](const PexlarError &result) {
            if (result.NoError())
                return Completed(result);
            return self->Fail(Format("{0} update failed; {1}", self->Name(), Convert<std::string>(result.data)));
        });
    }

    // Returns why the marking can't be applied, or an empty text.
    std::string SetMarkingsInDeviceGroup(const ResourceMap &modsToBlock, const ResourceMap &testsToBlock) {
        DeviceGroupUpdateArtifacts &artifacts = manager->artifacts;
        // The artifacts share this group object, so they see the lists as they are filled. The
        // lists are cleared first because a marking replaces the group's earlier ones instead of
        // adding to them.
        artifacts.deviceGroup = group;
        group->Blocked.Clear();
        group->Allowed.Clear();
        group->Forced.Clear();
        for (const PexlarDeviceGroupMarking::TavroItemInfo &item : marking.activateMods) {
            if (!item.enabled)
                continue;
            // An enabled item that was not found ends the whole update, whereas one in an invalid
            // state is merely skipped.
            const auto mod = modsToActivate.Find<TavroModification>(item.itemId);
            if (!mod)
                return "Mod not found (" + item.itemId + ")";
            if (MustLeaveOut("Mod", *mod, mod->State))
                continue;
            group->Allowed.Modifications.push_back(mod->Id.value_or(""));
            // Without the cohort check, an item is both allowed and forced; with it, it is only
            // allowed. Forced is thus always a part of Allowed. The tests below follow the same
            // rule.
            if (!item.doCohortCheck)
                group->Forced.Modifications.push_back(mod->Id.value_or(""));
            artifacts.modsAllowed.insert(mod->Name.value_or(""));
        }
        for (const auto &[name, mod] : modsToBlock) {
            group->Blocked.Modifications.push_back(mod->Id.value_or(""));
            artifacts.modsBlocked.insert(name);
        }
        for (const PexlarDeviceGroupMarking::ABTestInfo &item : marking.activateAbTests) {
            if (!item.enabled)
                continue;
            const auto test = testsToActivate.Find<TavroABTest>(item.itemId);
            // The variant has to exist among the groups of the test, so a misspelled variant stops
            // the update before anything is sent.
            if (!test || !Tavro::OrEmpty(test->Groups).contains(item.variantName))
                return "AB Test " + item.itemId + " not found or variant " + item.variantName + " not found";
            if (MustLeaveOut("ABTest", *test, test->State))
                continue;
            const std::string id = test->Id.value_or("");
            // The map holds one variant for each test id. If a test is marked with variant A and
            // then with B, A stays and B is only reported. Checking before the assignment also
            // keeps Allowed and Forced on the same variant.
            if (group->Allowed.Abtests.contains(id)) {
                Tell(progress, Format("ABTest ({0}) is marked twice; {1} is left out", item.itemId, item.variantName));
                continue;
            }
            group->Allowed.Abtests[id] = item.variantName;
            if (!item.doCohortCheck)
                group->Forced.Abtests[id] = item.variantName;
            artifacts.abTestsAllowed.insert(test->Name.value_or(""));
        }
        for (const auto &[name, test] : testsToBlock) {
            group->Blocked.Abtests.push_back(test->Id.value_or(""));
            artifacts.abTestsBlocked.insert(name);
        }
        return "";
    }
    // Reports whether an item's state rules out its activation, and records that the update is
    // incomplete. A missing state is compared as an empty text.
    bool MustLeaveOut(std::string_view kind, const TavroResource &resource, const Tavro::OptionalText &state) {
        if (std::ranges::count(INVALID_ACTIVATION_STATES, state.value_or("")) == 0)
            return false;
        isIncomplete = true;
        Tell(progress, Format("{0} ({1}) in invalid state ({2}); Skipping", kind, resource.Name.value_or(""), *state));
        return true;
    }

    ResultFuture Finish(const PexlarError &sent) {
        const GroupPtr updated = sent.data.UnboxShared<TavroDeviceGroup>();
        Tell(progress, Name() + (updated ? " updated" : " update failed"));
        // The request itself went through, but the service returned no group, so this counts as a
        // failure as well.
        if (!updated)
            return Fail(Name() + " update failed");
        manager->artifacts.deviceGroup = updated;
        // After an incomplete update no hash is stored. The same marking then passes the check in
        // Run next time, and the skipped items get another chance.
        if (!isIncomplete)
            manager->artifacts.prevMarkingsHash = hash;
        const auto succeed = [self = shared_from_this()] {
            PexlarError result;
            result.data = self->Name() + " update completed";
            return result;
        };
        if (skipFinalSync)
            return Completed(succeed());
        // With a client, the update ends once the polling does. Its result is not looked at, so a
        // fingerprint that never changed is reported as progress but does not fail the update.
        // Without a client there is nothing to ask, and a fixed wait takes its place.
        if (const ClientPtr client = gs::GS::GetAPI())
            return manager->TriggerConfigFingerprintUpdate(client, progress, updated)->Then(succeed);
        const auto *const environment = manager->EnvironmentInfo();
        const float seconds = (environment ? environment->timings : Timings()).waitTimeAfterDeviceGroupUpdate;
        Tell(progress, Format("Waiting {0} seconds for device group update to propagate...", seconds));
        return Executor().Execute(ToMilliseconds(seconds), succeed);
    }
    std::string Name() const { return "Device markings " + groupName; }

    // The most results of a lookup, which is enough for all marked items.
    static constexpr int32_t largestLookup = 8000;

    // Keeps the manager, whose artifacts the steps write to, alive until the update has ended.
    const std::shared_ptr<PexlarTavroManager> manager;
    const PexlarDeviceGroupMarking marking;
    const std::string groupName;
    const bool skipFinalSync;
    const ProgressCallback progress;
    const int32_t timeoutMs;
    const size_t hash;

    // The results of the lookups that were last passed to Await, in the same order.
    std::vector<PexlarError> found;
    ResourceMap modsToActivate, testsToActivate;
    GroupPtr group;
    // Some items were left out, but may be available next time.
    bool isIncomplete = false;
};

ResultFuture PexlarTavroManager::UpdateDeviceGroupMarkings(const PexlarDeviceGroupMarking &deviceGroupMarking,
                                                           const std::string &deviceGroupName, bool skipFinalSync,
                                                           const ProgressCallback &progressCb, int32_t timeoutMs) {
    // Has to be created with make_shared, since Run calls shared_from_this. The same goes for the
    // manager, which must itself be owned by a shared pointer.
    return std::make_shared<MarkingUpdate>(shared_from_this(), deviceGroupMarking, deviceGroupName, skipFinalSync,
                                           progressCb, timeoutMs)
        ->Run();
}

// Polls until the game's configuration has changed or no attempts are left. The executor's callbacks keep this object
// alive. The client's must not, as they would keep it beyond the program's end.
class PexlarTavroManager::FingerprintPolling : public std::enable_shared_from_this<FingerprintPolling> {
public:
    FingerprintPolling(std::shared_ptr<PexlarTavroManager> manager, ClientPtr client, const ProgressCallback &progress,
                       GroupPtr group)
        : manager(std::move(manager)), client(std::move(client)), progress(progress), group(std::move(group)) {
        // Without an environment, the default timings stay in place.
        if (const auto *const environment = this->manager->EnvironmentInfo())
            timings = environment->timings;
    }

    FuturePtr<bool> Run() {
        const std::vector<std::string> labels = client->ConfigLabels();
        // Used only for the message. If there is no fingerprint yet, the first label stands in for
        // it, or a fixed word if there are no labels either.
        const std::string old = client->ConfigFingerprint().value_or(labels.empty() ? "Undefined" : labels.front());
        Tell(progress, "Validating...");
        // Connected before the first poll, so that a change caused by that very request is
        // noticed. Step disconnects it.
        connection = client->OnConfigFingerprintChange.Add([weak = weak_from_this(), old] {
            const auto self = weak.lock();
            if (!self)
                return;
            self->hasChanged = true;
            Tell(self->progress,
                 "fingerprint changed:\n old: " + old + "\n new: " + self->client->ConfigFingerprint().value_or(""));
        });
        Poll();
        return end;
    }

private:
    // Sends one request and calls Step one interval after it has ended. With an interval of 2
    // seconds, an answer after 0.5 seconds leads to Step at 2.5 seconds.
    void Poll() {
        Executor().Execute([self = shared_from_this()] {
            const int64_t interval = ToMilliseconds(self->timings.timeBetweenConfigPollRequests);
            const auto answer = DoConfigPoll(self->client);
            // Both captures are weak. The client's callback holds the answer, so a strong pointer
            // to the polling would let the client keep it alive, and a strong pointer to the
            // answer would make the answer own itself.
            answer->Finally([interval, weak = std::weak_ptr(self), heard = std::weak_ptr(answer)] {
                const auto polling = weak.lock();
                const auto ended = heard.lock();
                if (!polling)
                    return;
                // The exception is tested before the value is read, as a failed or cancelled
                // request has no value.
                polling->isAnswered = ended && !ended->Exception() && !ended->Value().Error;
                Executor().Execute(interval, [polling] { polling->Step(); });
            });
            // Limits the wait for a client that never calls back; without it, the polling would
            // stall. Until then, this task is also what keeps the polling alive.
            Executor().Execute(2 * interval, [self, answer] { answer->Cancel(); });
        });
    }

    void Step() {
        ++count;
        // With a maximum of 3, the first two calls without a change report 2 and 1 attempts left
        // and poll again, and the third ends the polling. One request is made even if the maximum
        // is 0, because Run polls before anything is counted.
        if (!hasChanged && count < timings.maxConfigPollRequests) {
            Tell(progress, Format("{0}; {1} attempts left", POLLING_FINGERPRINT_CHANGED_DESC,
                                  timings.maxConfigPollRequests - count));
            return Poll();
        }
        // From here on there is no further poll, and each of the branches below has to call
        // complete, or the future from Run would never end.
        client->OnConfigFingerprintChange.Remove(connection);
        const auto complete = [self = shared_from_this()] { self->end->SetValue(true); };
        // An unchanged configuration is a failure only if the last poll failed: different markings may lead to the same
        // configuration.
        if (!hasChanged && !isAnswered) {
            Tell(progress, "Config fingerprint update failed; Please verify fingerprint");
            complete();
        } else if (group) {
            // Waits for the client to settle, then sorts the group's items by whether the
            // fingerprint contains them. Finally is used so that a failed comparison completes the
            // polling too.
            manager->DoFingerprintValidation2(client, group, timings.waitTimeForFingerprintAfterConfigUpdate)
                ->Finally([=, self = shared_from_this()] {
                    Tell(self->progress,
                         self->hasChanged ? "Config fingerprint updated" : "Config fingerprint is the same as before");
                    complete();
                });
        } else {
            // Without a group there is nothing to compare, so only the wait remains.
            Executor().Execute(ToMilliseconds(timings.waitTimeForFingerprintAfterConfigUpdate), complete);
        }
    }

    const std::shared_ptr<PexlarTavroManager> manager;
    const ClientPtr client;
    const ProgressCallback progress;
    const GroupPtr group;
    // Handed out by Run. It is set to true however the polling ends, so it tells when the polling
    // is over, not whether the configuration changed.
    const Kelvane::CommonSdk::SettableFuturePtr<> end = Executor().CreateSettableFuture();
    Timings timings;
    Connection connection;
    bool hasChanged = false;
    // Whether the last request was answered.
    bool isAnswered = false;
    // Requests that have ended, with or without an answer.
    int32_t count = 0;
};

FuturePtr<bool> PexlarTavroManager::TriggerConfigFingerprintUpdate(const ClientPtr &client,
                                                                   const ProgressCallback &progressCb,
                                                                   const GroupPtr &deviceGroup) {
    // The temporary pointer is gone after this line. The task queued by Poll then holds the
    // polling.
    return std::make_shared<FingerprintPolling>(shared_from_this(), client, progressCb, deviceGroup)->Run();
}

// Turns the client's callback into a future. The callback captures only that future, so a client
// that keeps it holds nothing else of this process.
FuturePtr<ClientPollConfigResult> PexlarTavroManager::DoConfigPoll(const ClientPtr &client) {
    const auto answer = Executor().CreateSettableFuture<ClientPollConfigResult>();
    try {
        client->ConfigPoll([answer](const ClientPollConfigResult &result) { answer->SetValue(result); });
    } catch (...) {
        // The request can throw, for instance if the client has ended.
        answer->SetException(std::current_exception());
    }
    return answer;
}

// Reads the fingerprint after the wait, adds missing names, then compares. It yields true even if
// the fingerprint can't be read, in which case the artifacts stay as they were.
FuturePtr<bool> PexlarTavroManager::DoFingerprintValidation2(const ClientPtr &client, const GroupPtr &deviceGroup,
                                                             float wait) {
    const auto read = [=, self = shared_from_this()] {
        // Read when the wait is over, not when this method is called, so that it is the client's
        // latest one.
        const std::string id = client->ConfigFingerprint().value_or("");
        if (!id.empty())
            return self->GetFingerprint(id, GetFingerprintMode::IncludeModsAndTests);
        // A device without modifications or tests has no fingerprint. That is no error, so the result is an empty one.
        PexlarError nothing;
        nothing.data = Value::Box(FingerprintContent{std::make_shared<TavroFingerprint>(), {}});
        return Completed(nothing);
    };
    // Looks up the device group's modifications and A/B tests that are missing in the fingerprint, so that they can be
    // reported by name.
    const auto nameAll = [=, self = shared_from_this()](const PexlarError &result) {
        const FingerprintContent *const content = result.data.Unbox<FingerprintContent>();
        if (!result.NoError() || !content || !content->fingerprint)
            return Completed(result);
        // A copy, because the ids that the fingerprint's resources already cover are erased from
        // it before the lookup.
        std::vector<std::string> ids = deviceGroup->Allowed.Modifications;
        for (const auto &[id, variant] : deviceGroup->Allowed.Abtests)
            ids.push_back(id);
        std::erase_if(ids, [&](const std::string &id) { return content->resources.Find(id) != nullptr; });
        // Keyed by id, since the entries are merged into resources that compare searches by id.
        return self->FindAllResources(ids, TavroResourceTypeFlags::Containers, {.columnName = "id", .useIdAsKey = true})
            ->Then([result, content = *content](const PexlarError &missing) mutable {
                // If this lookup fails, nothing is added and no error is raised. The comparison
                // then shows the bare id in place of the name.
                if (const ResourceMap *const resources = missing.data.Unbox<ResourceMap>())
                    content.resources.Set(*resources);
                PexlarError named = result;
                named.data = Value::Box(std::move(content));
                return named;
            });
    };
    const auto compare = [=, self = shared_from_this()](const PexlarError &result) {
        const FingerprintContent *const content = result.data.Unbox<FingerprintContent>();
        if (!result.NoError() || !content || !content->fingerprint)
            return true;
        const auto nameOf = [content](const std::string &id) {
            const TavroResourcePtr resource = content->resources.Find(id);
            return resource ? resource->Name.value_or(id) : id;
        };
        DeviceGroupUpdateArtifacts &artifacts = self->artifacts;
        // The update had filled these sets with what was marked. They are now rebuilt from what
        // the device really has. The sets of blocked items are left alone.
        artifacts.modsAllowed.clear();
        artifacts.abTestsAllowed.clear();
        artifacts.modsNotInFingerprint.clear();
        artifacts.abTestsNotInFingerprint.clear();
        artifacts.fingerprint = content->fingerprint;
        // If the group allows 7 and 9 and the fingerprint lists only 7, then 7 goes to modsAllowed
        // and 9 to modsNotInFingerprint.
        for (const std::string &id : deviceGroup->Allowed.Modifications) {
            const bool isThere = std::ranges::count(Tavro::OrEmpty(content->fingerprint->Mods), id) > 0;
            (isThere ? artifacts.modsAllowed : artifacts.modsNotInFingerprint).insert(nameOf(id));
        }
        for (const auto &[id, variant] : deviceGroup->Allowed.Abtests) {
            const bool isThere = Tavro::OrEmpty(content->fingerprint->Abtests).contains(id);
            (isThere ? artifacts.abTestsAllowed : artifacts.abTestsNotInFingerprint).insert(nameOf(id));
        }
        return true;
    };
    return Executor().Execute(ToMilliseconds(wait), read)->Then(nameAll)->Then(compare);
}

// Fetches a fingerprint and, depending on the mode, the resources it refers to. Default adds none,
// IncludeModsAndTests adds modifications and tests, and IncludeAll adds their actions as well.
ResultFuture PexlarTavroManager::GetFingerprint(const std::string &fingerprint, GetFingerprintMode mode,
                                                int32_t timeoutMs) {
    using Reply = std::shared_ptr<const Tavro::Response<TavroFingerprint>>;
    const auto lookup = Request([=](ITavroService &service) {
        return service.GetFingerprint({.query = fingerprint, .timeout = timeoutMs})->Then([](const Reply &reply) {
            PexlarError result;
            // A reply without data becomes an error here, unlike in SendGroup, where it is passed
            // on as a null payload.
            if (reply && reply->Data)
                result.data = Value::Box(std::shared_ptr<const TavroFingerprint>(reply->Data));
            else
                result.SetException("_GetResource: Invalid request or server error");
            return result;
        });
    });
    // Adds the resources with these ids, as far as they are available.
    const auto add = [=, self = shared_from_this()](const std::shared_ptr<FingerprintContent> &content,
                                                    const ResourceKind &kind, const std::vector<std::string> &ids,
                                                    int32_t limit) {
        // Without ids there is nothing to ask for, so no query is built from an empty list.
        if (ids.empty())
            return Completed({});
        return self
            ->CollectResources(kind, Tavro::ParamsGet::ToSqlQueryFindByColumn(ids),
                               {.limit = limit, .useIdAsKey = true, .timeoutMs = timeoutMs})
            ->Then([content](const PexlarError &found) {
                // A failed lookup adds nothing and still counts as done, so the fingerprint is
                // returned with fewer resources instead of being lost.
                if (const ResourceMap *const resources = found.data.Unbox<ResourceMap>())
                    content->resources.Set(*resources);
                return PexlarError();
            });
    };
    return lookup->Then([=](const PexlarError &found) {
        const auto content = std::make_shared<FingerprintContent>();
        content->fingerprint = found.data.UnboxShared<const TavroFingerprint>();
        // Copies the content at the moment it is called, so it must run after the last lookup has
        // added its resources. It starts from the original result and so keeps its error state.
        const auto finish = [=] {
            PexlarError result = found;
            result.data = Value::Box(*content);
            return result;
        };
        // A failed request also ends here, with a content whose fingerprint is null. Callers
        // therefore have to check the pointer inside the content as well.
        if (!content->fingerprint || mode == GetFingerprintMode::Default)
            return Completed(finish());

        std::vector<std::string> tests;
        for (const auto &[id, variant] : Tavro::OrEmpty(content->fingerprint->Abtests))
            tests.push_back(id);
        // Both lookups are started at once and add to the same shared content.
        const std::vector<ResultFuture> containers{
            add(content, ResourceKind::Of<TavroModification>(), Tavro::OrEmpty(content->fingerprint->Mods), 100),
            add(content, ResourceKind::Of<TavroABTest>(), tests, 100)};
        // Runs only after the containers have arrived, because the action ids are worked out from
        // the resources collected so far.
        const auto addActions = [=] {
            if (mode != GetFingerprintMode::IncludeAll)
                return Completed({});
            return add(content, ResourceKind::Of<TavroAction>(),
                       content->fingerprint->GetAllActionIds(content->resources), 300);
        };
        return Kelvane::CommonSdk::AllOf(Executor(), containers)->Then(addActions)->Then(finish);
    });
}

}
