/*
 * Turns calls about actions, modifications, tests, groups, assets and the like into HTTP requests,
 * and hands back futures of the typed answers. The public methods mostly pick a path and an answer
 * type; shared templates check ids and build the address, then end in Write for requests with a
 * JSON body or in Exchange for those without. Uploads go their own way through uploadFile, as
 * multipart forms. Address, key and time-out are read from the shared settings while a request is
 * built. A missing endpoint or a bad id throws out of the call itself, before anything is sent,
 * and not through the future.
 */
#include "TavroSdk/TavroService.h"

#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Text.h"

namespace Kelvane::TavroSdk {

using CommonSdk::AddQueryParam;
using CommonSdk::HttpRequestBuilder;

// The typed body; null if the service has refused.
template <typename Answer>
static AnswerFuture<Answer> BodyOf(const CommonSdk::HttpFuture<Answer> &future) {
    return future->Then([](const CommonSdk::HttpResponsePtr<Answer> &response) { return response->Body(); });
}

// The result refers into the argument. Callers that pass a std::string or the result of GameId()
// create a temporary optional for it, so the reference holds only to the end of that full
// expression. They copy it into a Path there; don't keep it in a reference variable.
static const std::string &RequireId(const OptionalText &id) {
    // With an empty id or dots, the request would go to all resources of the kind, or to another address.
    if (!id || id->empty() || *id == "." || *id == "..")
        throw ArgumentError("'" + id.value_or("") + "' is no id of a resource");
    return *id;
}

// The name given here is the field's name in the body that SetState sends, so it must stay as the
// service expects it, whatever the member is called.
void TavroResourceState::Describe(TypeDescription<TavroResourceState> type) {
    type.Field<&TavroResourceState::state>("state");
}

// The parameters hide the fields of the same name. Code added to the body would see the moved-from
// settings parameter, which is null, and would have to write this->settings.
TavroService::TavroService(std::shared_ptr<const TavroSettings> settings, std::shared_ptr<CommonSdk::IHttpService> http)
    : settings(std::move(settings)), http(std::move(http)) {}

// Starts from the endpoint and adds the parts in order, so {"abtests", "17", "state"} becomes
// three parts after the endpoint's own path. Endpoint() throws while none is set, which makes this
// the first place where an unconfigured client fails.
UriBuilder TavroService::AddressOf(const Path &path) const {
    UriBuilder address(settings->Endpoint());
    for (const std::string &part : path)
        CommonSdk::AddPathPart(address, part);
    return address;
}

template <typename Builder>
Builder &TavroService::Signed(Builder &builder) const {
    // Without a token the header is left out altogether. A token that is set but empty still
    // counts as set and is passed on.
    if (settings->SecurityToken)
        builder.Header(XApiKey, *settings->SecurityToken);
    return builder;
}

template <typename Answer>
CommonSdk::HttpFuture<Answer> TavroService::Exchange(Method method, const Uri &address,
                                                     std::optional<int32_t> timeout) {
    // Get only provides a builder without a body; Method then sets the real verb, so that DELETE
    // can use this path too. An empty timeout is handed on as it is and is not replaced by
    // TimeoutMs.
    auto builder = HttpRequestBuilder<>::Get(address);
    return http.Request<std::optional<Answer>>(Signed(builder.Method(method).Timeout(timeout)).Build());
}

template <typename Answer>
AnswerFuture<Answer> TavroService::Read(const Uri &address, std::optional<int32_t> timeout) {
    return BodyOf(Exchange<Answer>(Method::GET, address, timeout));
}

template <typename Answer, typename Payload>
AnswerFuture<Answer> TavroService::Write(Method method, const Path &path, const RequestBody<Payload> &requestBody,
                                         int32_t timeout) {
    // As in Exchange, the verb of the factory is only a start: Method replaces it, so PUT and
    // PATCH come through here as well.
    auto builder = HttpRequestBuilder<RequestBody<Payload>>::Post(AddressOf(path).Uri());
    builder.Method(method).Timeout(TimeoutOr(timeout)).Body(requestBody);
    return BodyOf(http.Request<std::optional<Answer>>(Signed(builder).Build()));
}

template <typename Resource>
ResourceFuture<Resource> TavroService::Create(const char *kind, const RequestBody<Resource> &requestBody,
                                              int32_t timeout) {
    // The path is the kind alone, and an id in the body is not checked, unlike in Change.
    return Write<Response<Resource>>(Method::POST, {kind}, requestBody, timeout);
}

template <typename Resource>
ResourceFuture<Resource> TavroService::Change(Method method, const char *kind, const RequestBody<Resource> &requestBody,
                                              int32_t timeout) {
    // The id comes from the body and not from a separate argument, so the address and the content
    // can't name different resources.
    const Resource &resource = Require(requestBody.Data, "requestBody");
    return Write<Response<Resource>>(method, {kind, RequireId(resource.Id)}, requestBody, timeout);
}

template <typename Resource>
ResourceFuture<Resource> TavroService::SetState(const char *kind, const std::string &id, const std::string &newState,
                                                int32_t timeout) {
    // Sends just the new state, so the caller needs no copy of the resource and can't overwrite
    // its other fields. For the test "17" this is a PUT to abtests/17/state.
    const RequestBody<TavroResourceState> requestBody(TavroResourceState{newState});
    return Write<Response<Resource>>(Method::PUT, {kind, RequireId(id), "state"}, requestBody, timeout);
}

template <typename Resource>
ResourceFuture<Resource> TavroService::GetOne(const Path &path, const ParamsGet &p) {
    // The id goes last, after however many parts the caller gives: {"qa", "modifications"} with
    // the query "7" gives qa/modifications/7.
    Path ofResource = path;
    ofResource.push_back(RequireId(p.query));
    return Read<Response<Resource>>(AddressOf(ofResource).Uri(), TimeoutOr(p.timeout));
}

template <typename Resource>
ResourcesFuture<Resource> TavroService::GetPage(const Path &path, ListParams p) {
    UriBuilder address = AddressOf(path);
    // Without parameters the address gets no query. With them, BuildQuery receives the player
    // stored by SetMe, or a null pointer as long as none is stored.
    if (p)
        p->BuildQuery(address, me.get());
    // The -1 stands for no choice of the caller: TimeoutOr turns it into the TimeoutMs of the
    // settings, 10000 unless changed.
    return Read<Responses<Resource>>(address.Uri(), TimeoutOr(p ? p->timeout : -1));
}

template <typename Resource>
DeletionFuture<Resource> TavroService::Delete(const char *kind, const std::string &id, int32_t timeout) {
    // Returns the future of Exchange without BodyOf, so that the caller gets the whole response
    // and not just its body.
    return Exchange<Response<Resource>>(Method::DELETE, AddressOf({kind, RequireId(id)}).Uri(), TimeoutOr(timeout));
}

// Passes no time-out, so TimeoutMs doesn't apply here. The answer isn't stored either; that takes
// a call of SetMe.
AnswerFuture<TavroMe> TavroService::GetMe() { return Read<TavroMe>(AddressOf({"apiKeys", "me"}).Uri()); }

ResourcesFuture<TavroAction> TavroService::GetActions(ListParams p) { return GetPage<TavroAction>({ActionsPath}, p); }
ResourceFuture<TavroAction> TavroService::GetAction(const ParamsGet &p) {
    return GetOne<TavroAction>({ActionsPath}, p);
}
DeletionFuture<TavroAction> TavroService::DeleteAction(const std::string &actionId, int32_t timeout) {
    return Delete<TavroAction>(ActionsPath, actionId, timeout);
}

// Gives, for example, assets/list with type and gameId in the query. List and Search differ only
// in the operation and the answer type.
Uri TavroService::AssetAddress(const char *operation, const std::string &type, const std::string &remotePath) const {
    UriBuilder address = AddressOf({AssetsPath, operation});
    AddQueryParam(address, "type", type);
    AddQueryParam(address, GameIdTag, settings->GameId);
    // An empty path is left out of the query, whereas uploadFile sends its path field even when it
    // is empty.
    if (!remotePath.empty())
        AddQueryParam(address, "path", remotePath);
    return address.Uri();
}

AnswerFuture<TavroAssets> TavroService::List(const std::string &type, const std::string &remotePath) {
    return Read<TavroAssets>(AssetAddress(ListPath, type, remotePath));
}

CommonSdk::FuturePtr<Dictionary> TavroService::Search(const std::string &type, const std::string &remotePath) {
    // An answer without a body becomes a null Dictionary, so callers test the value itself and not
    // a pointer.
    return Read<Dictionary>(AssetAddress(SearchPath, type, remotePath))
        ->Then([](const std::shared_ptr<const Dictionary> &answer) { return answer ? *answer : Dictionary(nullptr); });
}

template <typename Answer>
AnswerFuture<Answer> TavroService::uploadFile(const char *endpoint, const std::string &filePath,
                                              const std::string &remotePath, const std::string &storageType) {
    // The order decides which error the caller sees: first a missing endpoint, then a failure to
    // read the file, then a missing game id. All come before the form is made.
    const Uri address = AddressOf({AssetsPath, endpoint}).Uri();
    // The whole file is held in memory until the request is built.
    const std::string content = ReadFile(filePath);
    if (!settings->GameId)
        throw ArgumentMissingError(GameIdTag);
    auto form = CommonSdk::FormDataMultipartRequestBuilder::Create(address);
    // Signed returns the same builder, so the fields chained after it end up in form, which is
    // built below. Only the last part of the local path is sent as the file name:
    // "/tmp/icons/a.png" becomes "a.png".
    Signed(form)
        .StringFormField("type", storageType)
        .StringFormField("path", remotePath)
        .StringFormField(GameIdTag, *settings->GameId)
        .FormField("file", "application/octet-stream", content, std::filesystem::path(filePath).filename().string());
    return BodyOf(http.Request<std::optional<Answer>>(form.Build()));
}

ResourceFuture<TavroAsset> TavroService::Upload(const std::string &type, const std::string &filePath,
                                                const std::string &remotePath) {
    // The strings change places here: type goes last, as storageType. As all of them have the same
    // type, the compiler wouldn't notice a mix-up.
    return uploadFile<Response<TavroAsset>>(UploadPath, filePath, remotePath, type);
}
AnswerFuture<TavroAssets> TavroService::BatchUpload(const std::string &type, const std::string &filePath,
                                                    const std::string &remotePath) {
    // Sends one file, just as Upload does, but to another endpoint, and the answer is a list of
    // assets.
    return uploadFile<TavroAssets>(BatchUploadPath, filePath, remotePath, type);
}

Bytes TavroService::FormDataBody(std::string_view boundary, const std::vector<std::string> &files,
                                 const Dictionary &formFields) {
    // The line break belongs to the delimiter because it ends the part before it. With the
    // boundary "b" and no parts at all, the body is a line break followed by "--b--". The caller
    // must choose a boundary that occurs in no value or file.
    const std::string delimiter = "\r\n--" + std::string(boundary);
    std::string body;
    // A null dictionary counts as one without fields, and a null value gives a part with empty
    // content.
    for (const auto &[name, value] : formFields ? formFields : Dictionary())
        body += delimiter + "\r\nContent-Disposition: form-data; name=\"" + std::string(name) + "\";\r\n\r\n" +
                (value.IsNull() ? "" : Convert<std::string>(value));
    // Files follow the fields, and each gets the same part name "file"; only the file names tell
    // them apart.
    for (const std::string &file : files)
        body += delimiter + "\r\nContent-Disposition: form-data; name=\"file\"; filename=\"" +
                std::filesystem::path(file).filename().string() +
                "\"\r\nContent-Type: application/octet-stream\r\n\r\n" + ReadFile(file);
    // The closing delimiter has two more dashes. The bytes must be copied, since the view refers
    // to a temporary string that is gone after this statement.
    return ByteView(body + delimiter + "--").Copy();
}

ResourceFuture<TavroModification> TavroService::GetModification(const ParamsGet &p) {
    // Only the reading methods know the QA path. Writes, state changes and deletions use
    // "modifications" without the prefix.
    return GetOne<TavroModification>(p.isQA ? Path{QA, ModificationsPath} : Path{ModificationsPath}, p);
}
ResourcesFuture<TavroModification> TavroService::GetModifications(ListParams p) {
    // A null p counts as not QA; it must be tested before isQA is read.
    return GetPage<TavroModification>(p && p->isQA ? Path{QA, ModificationsPath} : Path{ModificationsPath}, p);
}
DeletionFuture<TavroModification> TavroService::DeleteModification(const std::string &modId, int32_t timeout) {
    return Delete<TavroModification>(ModificationsPath, modId, timeout);
}
ResourceFuture<TavroModification> TavroService::UpdateModificationState(const std::string &modId,
                                                                        const std::string &newState, int32_t timeout) {
    return SetState<TavroModification>(ModificationsPath, modId, newState, timeout);
}

ResourcesFuture<TavroABTest> TavroService::GetABTests(ListParams p) { return GetPage<TavroABTest>({ABTestsPath}, p); }
ResourceFuture<TavroABTest> TavroService::UpdateABTestState(const std::string &abTestId, const std::string &newState,
                                                            int32_t timeout) {
    // Changes the state alone; UpdateABTest sends the whole test instead.
    return SetState<TavroABTest>(ABTestsPath, abTestId, newState, timeout);
}
DeletionFuture<TavroABTest> TavroService::DeleteABTest(const std::string &abTestId, int32_t timeout) {
    return Delete<TavroABTest>(ABTestsPath, abTestId, timeout);
}

ResourceFuture<TavroDeviceGroup> TavroService::GetDeviceGroup(const ParamsGet &p) {
    return GetOne<TavroDeviceGroup>({DeviceGroupPath}, p);
}
ResourcesFuture<TavroDeviceGroup> TavroService::GetDeviceGroups(ListParams p) {
    return GetPage<TavroDeviceGroup>({DeviceGroupPath}, p);
}

ResourceFuture<TavroCohort> TavroService::GetCohort(const ParamsGet &p) { return GetOne<TavroCohort>({CohortPath}, p); }
ResourcesFuture<TavroCohort> TavroService::GetCohorts(ListParams p) { return GetPage<TavroCohort>({CohortPath}, p); }

ResourceFuture<TavroSubcohort> TavroService::GetSubcohort(const ParamsGet &p) {
    // The path part is "subpopulations", not the name used in the code.
    return GetOne<TavroSubcohort>({SubcohortPath}, p);
}
ResourcesFuture<TavroSubcohort> TavroService::GetSubcohorts(ListParams p) {
    return GetPage<TavroSubcohort>({SubcohortPath}, p);
}

ResourcesFuture<TavroTrigger> TavroService::GetTriggers(ListParams p) {
    return GetPage<TavroTrigger>({TriggerPath}, p);
}

// Defines Create…, Update… and Patch… for one kind of resource.
#define TAVRO_WRITES(Kind, kindPath)                                                                                   \
    ResourceFuture<Tavro##Kind> TavroService::Create##Kind(const RequestBody<Tavro##Kind> &requestBody,                \
                                                           int32_t timeout) {                                          \
        return Create(kindPath, requestBody, timeout);                                                                 \
    }                                                                                                                  \
    ResourceFuture<Tavro##Kind> TavroService::Update##Kind(const RequestBody<Tavro##Kind> &requestBody,                \
                                                           int32_t timeout) {                                          \
        return Change(Method::PUT, kindPath, requestBody, timeout);                                                    \
    }                                                                                                                  \
    ResourceFuture<Tavro##Kind> TavroService::Patch##Kind(const RequestBody<Tavro##Kind> &requestBody,                 \
                                                          int32_t timeout) {                                           \
        return Change(Method::PATCH, kindPath, requestBody, timeout);                                                  \
    }
// Create and Change deduce the resource type from the request body, so a line here needs just the
// name and the path. The paths are plain strings: a wrong one would compile and send the resource
// to another kind's address. Each method needs its declaration in the class.
TAVRO_WRITES(Action, ActionsPath)
TAVRO_WRITES(Modification, ModificationsPath)
TAVRO_WRITES(ABTest, ABTestsPath)
TAVRO_WRITES(DeviceGroup, DeviceGroupPath)
TAVRO_WRITES(Cohort, CohortPath)
TAVRO_WRITES(Subcohort, SubcohortPath)
TAVRO_WRITES(Trigger, TriggerPath)
#undef TAVRO_WRITES

AnswerFuture<CRMActions> TavroService::GetCRMActions() { return Read<CRMActions>(AddressOf({CRMActionsPath}).Uri()); }

ResourceFuture<TavroFingerprint> TavroService::GetFingerprint(const ParamsGet &p) {
    // Fingerprints lie under "config", so the address is config/fingerprints and the id.
    return GetOne<TavroFingerprint>({Config, FingerprintsPath}, p);
}

ResourceFuture<TavroPendingChangesResponse>
TavroService::PushPendingChanges(const RequestBody<TavroPendingChanges> &requestBody, int32_t timeout) {
    // The game id is part of the address here, so an unset or empty one throws before sending. The
    // temporary from GameId() lives until Write returns, long enough for the copy into the path.
    return Write<Response<TavroPendingChangesResponse>>(Method::POST, {Game, RequireId(GameId()), "changes", "push"},
                                                        requestBody, timeout);
}

}
