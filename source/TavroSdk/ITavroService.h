#pragma once

#include "CommonSdk/Http/HttpService.h"
#include "TavroSdk/ParamsGet.h"
#include "TavroSdk/Records/TavroCohort.h"
#include "TavroSdk/Records/TavroDeviceGroup.h"

namespace Kelvane::TavroSdk {

// The service's answer, or null if it has refused.
template <typename Answer>
using AnswerFuture = CommonSdk::FuturePtr<std::shared_ptr<const Answer>>;
template <typename Resource>
using ResourceFuture = AnswerFuture<Response<Resource>>;
template <typename Resource>
using ResourcesFuture = AnswerFuture<Responses<Resource>>;
// The response to a deletion. Its status tells whether the deletion has worked.
template <typename Resource>
using DeletionFuture = CommonSdk::HttpFuture<Response<Resource>>;

// The administration service of the live configuration. Its operations come in a few forms:
//
//     Create…, Update… and Patch… send a whole resource and give it back as it is now.
//     GetActions and the like give a page of resources. GetAction and the like give the one with the id in p.query.
//
// A future fails if there is no answer, or a malformed one. Without an endpoint the call itself throws. An operation on
// one resource throws an ArgumentError if the resource's id is missing. Time-outs are in milliseconds; less than one
// means the time-out of the settings.
class ITavroService {
public:
    using Params = std::optional<ParamsGet>;
    using ListParams = const Params &;

    virtual ~ITavroService() = default;

    // GetMe asks who owns the client's key. The caller then stores the answer with SetMe, so that queries can look for
    // the owner's changes.
    virtual AnswerFuture<TavroMe> GetMe() = 0;
    virtual const std::shared_ptr<const TavroMe> &Me() const = 0;
    virtual void SetMe(std::shared_ptr<const TavroMe> value) = 0;
    virtual OptionalText GameId() const = 0;

    virtual ResourcesFuture<TavroAction> GetActions(ListParams p) = 0;
    virtual ResourceFuture<TavroAction> GetAction(const ParamsGet &p) = 0;
    virtual DeletionFuture<TavroAction> DeleteAction(const std::string &actionId, int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroAction> CreateAction(const RequestBody<TavroAction> &requestBody,
                                                     int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroAction> UpdateAction(const RequestBody<TavroAction> &requestBody,
                                                     int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroAction> PatchAction(const RequestBody<TavroAction> &requestBody,
                                                    int32_t timeout = -1) = 0;

    // Files in the service's store. The type is one of Constants::AssetType. List and Search accept an empty remote
    // path.
    virtual AnswerFuture<TavroAssets> List(const std::string &type, const std::string &remotePath) = 0;
    virtual CommonSdk::FuturePtr<Dictionary> Search(const std::string &type, const std::string &remotePath) = 0;
    // Upload and BatchUpload throw at once if the local file can't be read.
    virtual ResourceFuture<TavroAsset> Upload(const std::string &type, const std::string &filePath,
                                              const std::string &remotePath) = 0;
    virtual AnswerFuture<TavroAssets> BatchUpload(const std::string &type, const std::string &filePath,
                                                  const std::string &remotePath) = 0;

    virtual ResourceFuture<TavroModification> CreateModification(const RequestBody<TavroModification> &requestBody,
                                                                 int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroModification> UpdateModification(const RequestBody<TavroModification> &requestBody,
                                                                 int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroModification> PatchModification(const RequestBody<TavroModification> &requestBody,
                                                                int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroModification> GetModification(const ParamsGet &p) = 0;
    virtual ResourcesFuture<TavroModification> GetModifications(ListParams p) = 0;
    virtual DeletionFuture<TavroModification> DeleteModification(const std::string &modId, int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroModification>
    UpdateModificationState(const std::string &modId, const std::string &newState, int32_t timeout = -1) = 0;

    virtual ResourceFuture<TavroABTest> CreateABTest(const RequestBody<TavroABTest> &requestBody,
                                                     int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroABTest> UpdateABTest(const RequestBody<TavroABTest> &requestBody,
                                                     int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroABTest> PatchABTest(const RequestBody<TavroABTest> &requestBody,
                                                    int32_t timeout = -1) = 0;
    virtual ResourcesFuture<TavroABTest> GetABTests(ListParams p) = 0;
    virtual ResourceFuture<TavroABTest> UpdateABTestState(const std::string &abTestId, const std::string &newState,
                                                          int32_t timeout = -1) = 0;
    virtual DeletionFuture<TavroABTest> DeleteABTest(const std::string &abTestId, int32_t timeout = -1) = 0;

    virtual ResourceFuture<TavroDeviceGroup> CreateDeviceGroup(const RequestBody<TavroDeviceGroup> &requestBody,
                                                               int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroDeviceGroup> GetDeviceGroup(const ParamsGet &p) = 0;
    virtual ResourcesFuture<TavroDeviceGroup> GetDeviceGroups(ListParams p) = 0;
    virtual ResourceFuture<TavroDeviceGroup> UpdateDeviceGroup(const RequestBody<TavroDeviceGroup> &requestBody,
                                                               int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroDeviceGroup> PatchDeviceGroup(const RequestBody<TavroDeviceGroup> &requestBody,
                                                              int32_t timeout = -1) = 0;

    virtual ResourceFuture<TavroCohort> CreateCohort(const RequestBody<TavroCohort> &requestBody,
                                                     int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroCohort> GetCohort(const ParamsGet &p) = 0;
    virtual ResourcesFuture<TavroCohort> GetCohorts(ListParams p) = 0;
    virtual ResourceFuture<TavroCohort> UpdateCohort(const RequestBody<TavroCohort> &requestBody,
                                                     int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroCohort> PatchCohort(const RequestBody<TavroCohort> &requestBody,
                                                    int32_t timeout = -1) = 0;

    virtual ResourceFuture<TavroSubcohort> CreateSubcohort(const RequestBody<TavroSubcohort> &requestBody,
                                                           int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroSubcohort> GetSubcohort(const ParamsGet &p) = 0;
    virtual ResourcesFuture<TavroSubcohort> GetSubcohorts(ListParams p) = 0;
    virtual ResourceFuture<TavroSubcohort> UpdateSubcohort(const RequestBody<TavroSubcohort> &requestBody,
                                                           int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroSubcohort> PatchSubcohort(const RequestBody<TavroSubcohort> &requestBody,
                                                          int32_t timeout = -1) = 0;

    virtual ResourceFuture<TavroTrigger> CreateTrigger(const RequestBody<TavroTrigger> &requestBody,
                                                       int32_t timeout = -1) = 0;
    virtual ResourcesFuture<TavroTrigger> GetTriggers(ListParams p) = 0;
    virtual ResourceFuture<TavroTrigger> UpdateTrigger(const RequestBody<TavroTrigger> &requestBody,
                                                       int32_t timeout = -1) = 0;
    virtual ResourceFuture<TavroTrigger> PatchTrigger(const RequestBody<TavroTrigger> &requestBody,
                                                      int32_t timeout = -1) = 0;

    virtual AnswerFuture<CRMActions> GetCRMActions() = 0;
    virtual ResourceFuture<TavroFingerprint> GetFingerprint(const ParamsGet &p) = 0;
    // Sends the pending changes of the given roots and objects to the players.
    virtual ResourceFuture<TavroPendingChangesResponse>
    PushPendingChanges(const RequestBody<TavroPendingChanges> &requestBody, int32_t timeout = -1) = 0;
};

}
