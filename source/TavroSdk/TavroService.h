/*
 * Declares a client of the administration service whose many public methods share a few private
 * templates. Resource methods go through Create, Change, SetState, GetOne, GetPage or Delete,
 * which add the path and the id and pass on to Write, Read or Exchange. The templates are defined
 * in the source file, so they can be used only there. The object's own changing state is the
 * stored TavroMe, which GetPage offers to the list parameters; the settings are shared with
 * whoever built them.
 */
#pragma once

#include "CommonSdk/Http/JsonHttpService.h"
#include "CommonSdk/Http/MultipartRequestBuilder.h"
#include "TavroSdk/ITavroService.h"
#include "TavroSdk/TavroSettings.h"

namespace Kelvane::TavroSdk {

// The content of a state change: SetState wraps it in a RequestBody, so that no other field of the
// resource is sent.
struct TavroResourceState {
    std::string state;

    static void Describe(TypeDescription<TavroResourceState> type);
};

// Sends each request once, with the settings of that moment. Caches no answers: Me() is only what SetMe has stored.
class TavroService final : public ITavroService {
public:
    // The settings must not be null for requests, since building an address reads them; only
    // GameId() copes with null. The HTTP service is used through a JsonHttpService.
    TavroService(std::shared_ptr<const TavroSettings> settings, std::shared_ptr<CommonSdk::IHttpService> http);

    // Returns the body of a form with these files and fields, in the same format as the service's other clients.
    static Bytes FormDataBody(std::string_view boundary, const std::vector<std::string> &files,
                              const Dictionary &formFields);

    // Asks the service each time and leaves Me() as it is. To have list requests use the answer,
    // pass it to SetMe.
    AnswerFuture<TavroMe> GetMe() override;
    // Null until SetMe has been called. The result refers to the field itself, so it shows a later
    // SetMe; copy the pointer to keep the present value.
    const std::shared_ptr<const TavroMe> &Me() const override { return me; }
    // Replaces the stored value for the following list requests; null clears it.
    void SetMe(std::shared_ptr<const TavroMe> value) override { me = std::move(value); }
    // Empty if there are no settings or they hold no game id.
    OptionalText GameId() const override { return settings ? settings->GameId : std::nullopt; }

    // p may be null, here and in the other list methods: the request then has no query and takes
    // the time-out of the settings.
    ResourcesFuture<TavroAction> GetActions(ListParams p) override;
    // The id is given in p.query. An empty one throws, as do "." and "..".
    ResourceFuture<TavroAction> GetAction(const ParamsGet &p) override;
    // Gives the whole response and not just the body, as the other deletions do.
    DeletionFuture<TavroAction> DeleteAction(const std::string &actionId, int32_t timeout) override;
    ResourceFuture<TavroAction> CreateAction(const RequestBody<TavroAction> &requestBody, int32_t timeout) override;
    // Sent as PUT, while PatchAction sends PATCH. Both take the id from the data in the body and
    // throw if it is missing; CreateAction doesn't look at it.
    ResourceFuture<TavroAction> UpdateAction(const RequestBody<TavroAction> &requestBody, int32_t timeout) override;
    ResourceFuture<TavroAction> PatchAction(const RequestBody<TavroAction> &requestBody, int32_t timeout) override;

    // An empty remotePath leaves the path out of the query.
    AnswerFuture<TavroAssets> List(const std::string &type, const std::string &remotePath) override;
    // The Dictionary is null if the answer has no body.
    CommonSdk::FuturePtr<Dictionary> Search(const std::string &type, const std::string &remotePath) override;
    // Reads the local file at filePath during the call and throws an ArgumentMissingError if the
    // settings have no game id.
    ResourceFuture<TavroAsset> Upload(const std::string &type, const std::string &filePath,
                                      const std::string &remotePath) override;
    // Takes one local file like Upload, but answers with TavroAssets.
    AnswerFuture<TavroAssets> BatchUpload(const std::string &type, const std::string &filePath,
                                          const std::string &remotePath) override;

    ResourceFuture<TavroModification> CreateModification(const RequestBody<TavroModification> &requestBody,
                                                         int32_t timeout) override;
    ResourceFuture<TavroModification> UpdateModification(const RequestBody<TavroModification> &requestBody,
                                                         int32_t timeout) override;
    ResourceFuture<TavroModification> PatchModification(const RequestBody<TavroModification> &requestBody,
                                                        int32_t timeout) override;
    // With isQA set in p, this reads from the QA path; the same holds for GetModifications. The
    // writing methods have no such choice.
    ResourceFuture<TavroModification> GetModification(const ParamsGet &p) override;
    ResourcesFuture<TavroModification> GetModifications(ListParams p) override;
    DeletionFuture<TavroModification> DeleteModification(const std::string &modId, int32_t timeout) override;
    // Sends only newState, so it can't overwrite other changes to the modification.
    ResourceFuture<TavroModification> UpdateModificationState(const std::string &modId, const std::string &newState,
                                                              int32_t timeout) override;

    ResourceFuture<TavroABTest> CreateABTest(const RequestBody<TavroABTest> &requestBody, int32_t timeout) override;
    ResourceFuture<TavroABTest> UpdateABTest(const RequestBody<TavroABTest> &requestBody, int32_t timeout) override;
    ResourceFuture<TavroABTest> PatchABTest(const RequestBody<TavroABTest> &requestBody, int32_t timeout) override;
    ResourcesFuture<TavroABTest> GetABTests(ListParams p) override;
    // The id goes into the address and the state into the body, both unlike UpdateABTest, which
    // takes a whole test.
    ResourceFuture<TavroABTest> UpdateABTestState(const std::string &abTestId, const std::string &newState,
                                                  int32_t timeout) override;
    DeletionFuture<TavroABTest> DeleteABTest(const std::string &abTestId, int32_t timeout) override;

    ResourceFuture<TavroDeviceGroup> CreateDeviceGroup(const RequestBody<TavroDeviceGroup> &requestBody,
                                                       int32_t timeout) override;
    ResourceFuture<TavroDeviceGroup> GetDeviceGroup(const ParamsGet &p) override;
    ResourcesFuture<TavroDeviceGroup> GetDeviceGroups(ListParams p) override;
    ResourceFuture<TavroDeviceGroup> UpdateDeviceGroup(const RequestBody<TavroDeviceGroup> &requestBody,
                                                       int32_t timeout) override;
    ResourceFuture<TavroDeviceGroup> PatchDeviceGroup(const RequestBody<TavroDeviceGroup> &requestBody,
                                                      int32_t timeout) override;

    ResourceFuture<TavroCohort> CreateCohort(const RequestBody<TavroCohort> &requestBody, int32_t timeout) override;
    ResourceFuture<TavroCohort> GetCohort(const ParamsGet &p) override;
    ResourcesFuture<TavroCohort> GetCohorts(ListParams p) override;
    ResourceFuture<TavroCohort> UpdateCohort(const RequestBody<TavroCohort> &requestBody, int32_t timeout) override;
    ResourceFuture<TavroCohort> PatchCohort(const RequestBody<TavroCohort> &requestBody, int32_t timeout) override;

    ResourceFuture<TavroSubcohort> CreateSubcohort(const RequestBody<TavroSubcohort> &requestBody,
                                                   int32_t timeout) override;
    ResourceFuture<TavroSubcohort> GetSubcohort(const ParamsGet &p) override;
    ResourcesFuture<TavroSubcohort> GetSubcohorts(ListParams p) override;
    ResourceFuture<TavroSubcohort> UpdateSubcohort(const RequestBody<TavroSubcohort> &requestBody,
                                                   int32_t timeout) override;
    ResourceFuture<TavroSubcohort> PatchSubcohort(const RequestBody<TavroSubcohort> &requestBody,
                                                  int32_t timeout) override;

    ResourceFuture<TavroTrigger> CreateTrigger(const RequestBody<TavroTrigger> &requestBody, int32_t timeout) override;
    ResourcesFuture<TavroTrigger> GetTriggers(ListParams p) override;
    ResourceFuture<TavroTrigger> UpdateTrigger(const RequestBody<TavroTrigger> &requestBody, int32_t timeout) override;
    ResourceFuture<TavroTrigger> PatchTrigger(const RequestBody<TavroTrigger> &requestBody, int32_t timeout) override;

    AnswerFuture<CRMActions> GetCRMActions() override;
    ResourceFuture<TavroFingerprint> GetFingerprint(const ParamsGet &p) override;
    // Needs a game id in the settings, since it is part of the address; throws without one.
    ResourceFuture<TavroPendingChangesResponse> PushPendingChanges(const RequestBody<TavroPendingChanges> &requestBody,
                                                                   int32_t timeout) override;

private:
    using Path = std::vector<std::string>;
    using Method = CommonSdk::HttpRequestMethod;

    // Each constant is a single part without slashes; AddressOf puts them together.
    static constexpr const char *ActionsPath = "actions";
    static constexpr const char *ModificationsPath = "modifications";
    static constexpr const char *ABTestsPath = "abtests";
    static constexpr const char *AssetsPath = "assets";
    // The operations from here to BatchUploadPath follow AssetsPath in an address.
    static constexpr const char *ListPath = "list";
    static constexpr const char *SearchPath = "search";
    static constexpr const char *UploadPath = "upload";
    static constexpr const char *BatchUploadPath = "batchUpload";
    static constexpr const char *CRMActionsPath = "crmActions";
    static constexpr const char *DeviceGroupPath = "deviceGroups";
    static constexpr const char *CohortPath = "cohorts";
    // The service's name for the kind differs from the one in the code.
    static constexpr const char *SubcohortPath = "subpopulations";
    static constexpr const char *TriggerPath = "triggers";
    static constexpr const char *FingerprintsPath = "fingerprints";
    // Goes before ModificationsPath, and only for reading.
    static constexpr const char *QA = "qa";
    static constexpr const char *Config = "config";
    static constexpr const char *Game = "games";
    // The header that carries the SecurityToken; Signed adds it.
    static constexpr const char *XApiKey = "x-api-key";
    // Used as a query parameter, as a form field and as the name in the error for a missing game
    // id, so a change affects all three.
    static constexpr const char *GameIdTag = "gameId";

    UriBuilder AddressOf(const Path &path) const;
    // Expects one of the asset operations, such as ListPath, and puts type and game id into the
    // query.
    Uri AssetAddress(const char *operation, const std::string &type, const std::string &remotePath) const;
    // Zero and negative values mean that the caller gives no time-out: 0 or -1 yields TimeoutMs,
    // while 1 is taken as it is.
    int32_t TimeoutOr(int32_t timeout) const { return timeout >= 1 ? timeout : settings->TimeoutMs; }
    // Returns the builder it was given, so that calls can be chained. Each request must pass
    // through it, or it goes out without the key.
    template <typename Builder>
    Builder &Signed(Builder &builder) const;

    // The answer may have no body. Without a time-out, the default of all client libraries is used.
    template <typename Answer>
    CommonSdk::HttpFuture<Answer> Exchange(Method method, const Uri &address, std::optional<int32_t> timeout);
    // For requests with a JSON body. Unlike Read, it takes a plain number and applies TimeoutOr
    // itself.
    template <typename Answer, typename Payload>
    AnswerFuture<Answer> Write(Method method, const Path &path, const RequestBody<Payload> &requestBody,
                               int32_t timeout);
    // Callers that want the time-out of the settings must pass TimeoutOr(...); leaving the
    // argument out doesn't select TimeoutMs.
    template <typename Answer>
    AnswerFuture<Answer> Read(const Uri &address, std::optional<int32_t> timeout = std::nullopt);

    template <typename Resource>
    ResourceFuture<Resource> Create(const char *kind, const RequestBody<Resource> &requestBody, int32_t timeout);
    // Serves PUT and PATCH, which differ only in the method passed.
    template <typename Resource>
    ResourceFuture<Resource> Change(Method method, const char *kind, const RequestBody<Resource> &requestBody,
                                    int32_t timeout);
    template <typename Resource>
    ResourceFuture<Resource> SetState(const char *kind, const std::string &id, const std::string &newState,
                                      int32_t timeout);
    // The path comes without the id, which is added from p.
    template <typename Resource>
    ResourceFuture<Resource> GetOne(const Path &path, const ParamsGet &p);
    template <typename Resource>
    ResourcesFuture<Resource> GetPage(const Path &path, ListParams p);
    // Skips BodyOf on purpose of its return type, which is the response itself.
    template <typename Resource>
    DeletionFuture<Resource> Delete(const char *kind, const std::string &id, int32_t timeout);
    // Doesn't use Write, since its body is a form and not JSON; it therefore signs the request
    // itself.
    template <typename Answer>
    AnswerFuture<Answer> uploadFile(const char *endpoint, const std::string &filePath, const std::string &remotePath,
                                    const std::string &storageType);

    // The pointer stays the same, but the settings behind it may change through their builder, so
    // values are read anew for each request.
    const std::shared_ptr<const TavroSettings> settings;
    CommonSdk::JsonHttpService http;
    // Set only by SetMe. GetPage passes the bare pointer on, null included.
    std::shared_ptr<const TavroMe> me;
};

}
