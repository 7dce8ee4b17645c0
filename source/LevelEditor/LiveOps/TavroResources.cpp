/*
 * Reads and writes the service's resources asynchronously and hands back every outcome, good or
 * bad, as a PexlarError whose data carries the payload. Requests to the service pass through
 * Request, which waits for the environment to be prepared, checks the service and turns exceptions
 * into error results. Reads end in CollectResources, which builds a map from one query; searches
 * by id cut their ids into chunks, and Joined merges the partial maps. Writes ask ResourceKind for
 * the functions that suit the resource and refuse kinds that lack them. Payloads are boxed, so the
 * type that one step boxes must be the type that the next step or the caller unboxes.
 */
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Utils/CollectionsExtensions.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

// The functions of PexlarTavroManager that read and write resources.
namespace LevelEditor {

using ErrorType = PexlarError::ErrorType;
using Merge = std::function<Value(const std::vector<Value> &)>;

static Norvex::TypedLogger &ResourcesLog() { return Norvex::Services::GetLogger<PexlarTavroManager>(); }

static PexlarError Success(Value data) {
    return {PexlarError::ErrorContext::None, ErrorType::NoError, std::move(data)};
}

ResultFuture PexlarTavroManager::Completed(PexlarError result) {
    return Kelvane::CommonSdk::CompletedFuture(Executor(), std::move(result));
}

// Arguments that are refused before sending come back as a finished future, so callers handle them
// in the same way as a failure reported by the service.
ResultFuture PexlarTavroManager::Failed(std::string_view message, ErrorType type) {
    PexlarError result;
    result.SetException(message, type);
    return Completed(std::move(result));
}

ResultFuture PexlarTavroManager::Request(const std::string &subject, Send send) {
    // If Prepare gets no answer from the service, the request itself isn't sent, as the user would have to wait twice.
    const FuturePtr<bool> ready =
        environment ? Prepare(*environment) : Kelvane::CommonSdk::CompletedFuture(Executor(), false);
    // The bool that the preparation yields isn't looked at: IsTavroServiceInitialized decides
    // whether to send, and otherwise fills in the error that is returned. Capturing self keeps the
    // manager alive until this callback has run.
    const auto sendNow = [self = shared_from_this(), send = std::move(send)] {
        PexlarError result;
        return self->IsTavroServiceInitialized(&result) ? send(*self->CurrentService()) : Completed(result);
    };
    // Callers chain on a PexlarError and don't expect exceptions, so an exception becomes a result
    // of type TransportException here. The subject is put in front if there is one: "Foo" and
    // "timed out" give "Foo: timed out".
    return ready->Then(sendNow)->Recover([subject](const std::exception_ptr &error) {
        const std::string message = (subject.empty() ? "" : subject + ": ") + MessageOf(error);
        ResourcesLog().Error("{0}", message);
        PexlarError result;
        result.SetException(message, ErrorType::TransportException);
        return result;
    });
}

// Returns the results once all have arrived. The callbacks hold only the list of results: a future held by its own
// callback would stay alive until the program's end.
FuturePtr<std::vector<PexlarError>> PexlarTavroManager::ResultsOf(const std::vector<ResultFuture> &futures) {
    // The list gets its full size before any callback is attached, so that each answer has its own
    // slot. The results therefore follow the order of the futures, whatever the order of arrival.
    const auto results = std::make_shared<std::vector<PexlarError>>(futures.size());
    std::vector<FuturePtr<>> arrivals;
    for (size_t i = 0; i < futures.size(); ++i)
        arrivals.push_back(futures[i]->Then([results, i](const PexlarError &result) { (*results)[i] = result; }));
    // The list is read after AllOf, when the callbacks above have filled their slots.
    return Kelvane::CommonSdk::AllOf(Executor(), arrivals)->Then([results] { return *results; });
}

// Gives one result for several lookups. A single failure fails the whole, and with several
// failures the one earliest in the list of futures is returned, not the one that arrived first.
// The merge function sees the payloads in that same order.
ResultFuture PexlarTavroManager::Joined(const std::vector<ResultFuture> &futures, Merge merge) {
    return ResultsOf(futures)->Then([merge = std::move(merge)](const std::vector<PexlarError> &results) {
        std::vector<Value> payloads;
        for (const PexlarError &result : results) {
            if (!result.NoError())
                return result;
            payloads.push_back(result.data);
        }
        return Success(merge(payloads));
    });
}

// The callbacks hold kind by reference and run after this method has returned, so kind must
// outlive the request; a temporary would dangle. The options are copied into them.
ResultFuture PexlarTavroManager::CollectResources(const ResourceKind &kind, const std::string &queryStr,
                                                  const LookupOptions &options) {
    const auto collect = [options](const ResourceKind::Page &page) {
        PexlarError result;
        if (!page) {
            result.SetException("_GetResources: Invalid request or server error");
            return result;
        }
        // A resource without a name or an id can't match the blacklist by that text; a match on
        // either one is enough to leave it out.
        const auto isLeftOut = [&options](const Tavro::OptionalText &text) {
            return text && std::ranges::count(options.blacklist, *text) > 0;
        };
        ResourceMap found;
        // A null resource isn't skipped here: it gets no key below and so fails the lookup.
        for (const TavroResourcePtr &resource : page->resources) {
            if (resource && (isLeftOut(resource->Name) || isLeftOut(resource->Id)))
                continue;
            const Tavro::OptionalText key = !resource            ? std::nullopt
                                            : options.useIdAsKey ? resource->Id
                                                                 : resource->Name;
            // One resource without the wanted key fails the whole lookup, so the caller doesn't
            // mistake a partial map for a full one. With useIdAsKey a missing name does no harm,
            // and without it a missing id does none.
            if (!key) {
                result.SetException("_CollectResources failed");
                return result;
            }
            // A key that occurs twice is logged but doesn't make the lookup fail.
            if (!found.Add(*key, resource))
                ResourcesLog().Warn("Duplicate resource name found: {0}", *key);
        }
        return Success(Value::Box(std::move(found)));
    };
    const Tavro::ParamsGet params{.query = queryStr, .limit = options.limit, .timeout = options.timeoutMs};
    // Fetches again if the service has more matches than the limit. With a limit of 50 and a total
    // of 120, the first page is dropped and the query is repeated with a limit of 120. As
    // isComplete stays set, a total that has meanwhile grown to 130 leads to a third request.
    const auto collectAll = [=, &kind, self = shared_from_this()](const ResourceKind::Page &page) {
        if (!options.isComplete || !page || page->total <= options.limit)
            return Completed(collect(page));
        LookupOptions more = options;
        more.limit = page->total;
        return self->CollectResources(kind, queryStr, more);
    };
    return Request([=, &kind](ITavroService &service) { return kind.list(service, params)->Then(collectAll); });
}

ResultFuture PexlarTavroManager::GetResources(const ResourceKind &kind, const std::string &queryStr,
                                              const LookupOptions &options) {
    return CollectResources(kind, queryStr, options)->Then([](PexlarError result) {
        // A failed result carries its message in data, so the prefix is added by reading that text
        // and setting the exception anew.
        if (!result.NoError())
            result.SetException("GetResources: " + Convert<std::string>(result.data));
        return result;
    });
}

ResultFuture
PexlarTavroManager::InChunks(const std::vector<std::string> &searchIds, const SearchOptions &options,
                             const std::function<ResultFuture(const std::string &, const LookupOptions &)> &lookup,
                             Merge merge) {
    // Each chunk becomes one query whose limit is the number of its ids: five ids with a chunk
    // size of 2 give three lookups with limits 2, 2 and 1. A chunk size of zero or less counts as
    // 1.
    std::vector<ResultFuture> lookups;
    for (const std::vector<std::string> &chunk :
         Kelvane::CommonSdk::Partition(searchIds, size_t(std::max(options.chunkSize, 1))))
        // Several resources may have the same name, so there may be more matches than the limit. isComplete fetches
        // them all.
        lookups.push_back(lookup(Tavro::ParamsGet::ToSqlQueryFindByColumn(chunk, options.columnName),
                                 {.limit = int32_t(chunk.size()),
                                  .isComplete = true,
                                  .useIdAsKey = options.useIdAsKey,
                                  .timeoutMs = options.timeoutMs}));
    return Joined(lookups, std::move(merge));
}

// Each payload must be a boxed ResourceMap. Joined passes them in the order of the lookups, so the
// merged map doesn't depend on which answer came first.
static Value MergeMaps(const std::vector<Value> &payloads) {
    ResourceMap merged;
    for (const Value &payload : payloads)
        merged.Set(*payload.Unbox<ResourceMap>());
    return Value::Box(std::move(merged));
}

// The counterpart of MergeMaps for payloads that SortByKind has already grouped: the groups of the
// same kind are united.
static Value MergeKinds(const std::vector<Value> &payloads) {
    ResourcesByKind merged;
    for (const Value &payload : payloads)
        for (const auto &[kind, resources] : *payload.Unbox<ResourcesByKind>())
            merged[kind].Set(resources);
    return Value::Box(std::move(merged));
}

// Takes flat maps and groups their entries by the kind of the resource itself. Null resources
// don't get this far, as CollectResources fails on them.
static Value SortByKind(const std::vector<Value> &payloads) {
    ResourcesByKind sorted;
    for (const Value &payload : payloads)
        for (const auto &[key, resource] : *payload.Unbox<ResourceMap>())
            sorted[ResourceKind::Of(resource.get())->name].Set(key, resource);
    return Value::Box(std::move(sorted));
}

ResultFuture PexlarTavroManager::FindResources(const ResourceKind &kind, const std::vector<std::string> &searchIds,
                                               const SearchOptions &options) {
    // Capturing by reference works because InChunks calls the lookup while this method is still
    // running and doesn't keep it.
    const auto lookup = [&](const std::string &query, const LookupOptions &how) {
        return GetResources(kind, query, how);
    };
    return InChunks(searchIds, options, lookup, MergeMaps);
}

// The payload's type depends on useIdAsKey: a flat ResourceMap with ids as keys, or else a
// ResourcesByKind, which keeps apart resources of different kinds that share a name. Callers must
// unbox accordingly.
ResultFuture PexlarTavroManager::GetAllResources(const std::string &queryStr, TavroResourceTypeFlags typeFlags,
                                                 const LookupOptions &options) {
    if (queryStr.empty() || !(typeFlags & TavroResourceTypeFlags::All))
        return Failed("GetAnyResource: Invalid query or resource type flags");
    // The limit holds for each kind separately: if three kinds match the flags, a limit of 50
    // allows up to 150 resources. If one kind fails, the whole lookup fails.
    std::vector<ResultFuture> lookups;
    for (const ResourceKind &kind : ResourceKind::All())
        if (kind.flag & typeFlags)
            lookups.push_back(CollectResources(kind, queryStr, options));
    return Joined(lookups, options.useIdAsKey ? MergeMaps : SortByKind);
}

ResultFuture PexlarTavroManager::FindAllResources(const std::vector<std::string> &searchIds,
                                                  TavroResourceTypeFlags typeFlags, const SearchOptions &options) {
    const auto lookup = [&](const std::string &query, const LookupOptions &how) {
        return GetAllResources(query, typeFlags, how);
    };
    // The merge function must fit what GetAllResources returns for the same useIdAsKey: flat maps
    // with it, grouped maps without it.
    return InChunks(searchIds, options, lookup, options.useIdAsKey ? MergeMaps : MergeKinds);
}

ResultFuture PexlarTavroManager::DoResourceOp(ResourceOp op, const TavroResourcePtr &resource, int32_t timeoutMs) {
    const ResourceKind *const kind = ResourceKind::Of(resource.get());
    if (!kind || !kind->write)
        return Failed("CreateResource: Invalid resource type");
    if (op != ResourceOp::Create && op != ResourceOp::Update && op != ResourceOp::Patch)
        return Failed("Invalid resource operation");
    // The name serves as the subject of logged errors. An empty one is refused inside the request,
    // so after the environment has been prepared, whereas a wrong type or operation is refused
    // before that.
    const std::string name = resource->Name.value_or("");
    return Request(name, [=](ITavroService &service) {
        if (name.empty())
            return Failed("_DoResourceOp: Invalid resource");
        return kind->write(service, op, resource, timeoutMs)->Then([=](const TavroResourcePtr &written) {
            if (written)
                return Success(Value::Box(WrittenResource{written, op}));
            // The message leaves out the first five characters of the kind's name, so
            // "TavroModification" appears as "Modification". The name must have at least that
            // many, as substr throws otherwise. The resource that couldn't be written goes along
            // with the error.
            PexlarError result;
            result.SetException(Format("_DoResourceOp ({0}{1}): Resource operation failed for {2}", NameOf(op),
                                       kind->name.substr(std::string_view("Tavro").size()), name),
                                ErrorType::Exception, Value::Box(resource));
            return result;
        });
    });
}

ResultFuture PexlarTavroManager::DeleteResource(const TavroResourcePtr &resource, int32_t timeoutMs) {
    const ResourceKind *const kind = ResourceKind::Of(resource.get());
    if (!kind || !kind->remove)
        return Failed("Deletion failed: Invalid resource type");
    const std::string name = resource->Name.value_or("");
    return Request(name, [=](ITavroService &service) {
        if (name.empty())
            return Failed("_DeleteResource: Invalid resource");
        return kind->remove(service, resource->Id.value_or(""), timeoutMs)
            ->Then([=](const ResourceKind::Deletion &deletion) {
                // Only status 200 counts as success; a 204 would be reported as an error. If the
                // answer doesn't contain the deleted resource, the caller gets back the one it
                // passed in.
                if (deletion.statusCode == 200)
                    return Success(Value::Box(deletion.resource ? deletion.resource : resource));
                PexlarError result;
                result.SetException(Format("{0}: {1}", name, deletion.responseText), ErrorType::Exception,
                                    deletion.response);
                return result;
            });
    });
}

ResultFuture PexlarTavroManager::UpdateResourceState(const TavroResourcePtr &resource, const std::string &newState,
                                                     int32_t timeoutMs) {
    const ResourceKind *const kind = ResourceKind::Of(resource.get());
    if (!kind || !kind->setState)
        return Failed("UpdateResourceState: Invalid resource type; must be TavroModification or TavroABTest");
    const std::string id = resource->Id.value_or("");
    // Unlike writing and deleting, this works without a name: the id then stands in for it in
    // logged errors.
    return Request(resource->Name.value_or(id), [=](ITavroService &service) {
        return kind->setState(service, id, newState, timeoutMs)->Then([=](const TavroResourcePtr &updated) {
            if (updated)
                return Success(Value::Box(updated));
            PexlarError result;
            result.SetException(Format("UpdateResourceState: Failed to update {0} {1} to state {2}",
                                       kind->flag == TavroResourceTypeFlags::Mods ? "Mod" : "AB Test", id, newState));
            return result;
        });
    });
}

ResultFuture PexlarTavroManager::PushPendingChanges(Tavro::Shared<Tavro::TavroPendingChanges::Roots> roots,
                                                    int32_t timeoutMs) {
    using Reply = std::shared_ptr<const Tavro::Response<Tavro::TavroPendingChangesResponse>>;
    // The caller supplies just the roots; overrideObjects is set to a default-constructed
    // PendingObjects.
    Tavro::TavroPendingChanges changes;
    changes.overrideObjects = Tavro::TavroPendingChanges::PendingObjects();
    changes.roots = std::move(roots);
    return Request([=](ITavroService &service) {
        return service.PushPendingChanges(changes, timeoutMs)->Then([](const Reply &reply) {
            // An answer without data counts as a failure too, so a successful result has a
            // response to unbox.
            if (reply && reply->Data)
                return Success(Value::Box(*reply->Data));
            PexlarError result;
            result.SetException("PushPendingChanges: Failed to push pending changes");
            return result;
        });
    });
}

}
