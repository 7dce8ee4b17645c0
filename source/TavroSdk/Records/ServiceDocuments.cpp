#include "TavroSdk/Records/ServiceDocuments.h"

#include "CommonSdk/Utils/JsonExtensions.h"

namespace Kelvane::TavroSdk {

std::vector<std::string> TavroFingerprint::GetAllActionIds(const ResourceMap &resourcesById) const {
    std::vector<std::string> ids;
    const auto add = [&ids](const TextList &actions) {
        ids.insert(ids.end(), OrEmpty(actions).begin(), OrEmpty(actions).end());
    };
    for (const std::string &id : OrEmpty(Mods))
        if (const auto modification = resourcesById.Find<TavroModification>(id))
            add(modification->Actions);
    for (const auto &[id, variant] : OrEmpty(Abtests))
        if (const auto test = resourcesById.Find<TavroABTest>(id))
            for (const auto &[name, group] : OrEmpty(test->Groups))
                add(group.Actions);
    return ids;
}

void TavroTrigger::SubTrigger::ActionInfo::Describe(TypeDescription<ActionInfo> type) {
    type.Field<&ActionInfo::Id>("id").Field<&ActionInfo::Weight>("weight", CommonSdk::OmitNull());
}
void TavroTrigger::SubTrigger::Describe(TypeDescription<SubTrigger> type) {
    type.Field<&SubTrigger::Type>("type").Field<&SubTrigger::Actions>("actions");
}
void TavroTrigger::Platform::Describe(TypeDescription<Platform> type) {
    type.Field<&Platform::SubTriggers>("subTriggers");
}
void TavroTrigger::Describe(TypeDescription<TavroTrigger> type) {
    type.Base<TavroResource>()
        .Field<&TavroTrigger::Tags>("tags")
        .Field<&TavroTrigger::CrmId>("crmId")
        .Field<&TavroTrigger::Platforms>("platforms");
}

void TavroAssets::Describe(TypeDescription<TavroAssets> type) {
    type.Base<DataWrapper<std::vector<Response<TavroAsset>>>>().Field<&TavroAssets::UploadedAssets>("uploadedAssets");
}

void TavroMe::Describe(TypeDescription<TavroMe> type) {
    type.Field<&TavroMe::Name>("name")
        .Field<&TavroMe::Id>("id")
        .Field<&TavroMe::Description>("description")
        .Field<&TavroMe::Tags>("tags")
        .Field<&TavroMe::CreatedAt>("createdAt")
        .Field<&TavroMe::UpdatedAt>("updatedAt")
        .Field<&TavroMe::UpdatedBy>("updatedBy");
}

void TavroFingerprint::Describe(TypeDescription<TavroFingerprint> type) {
    type.Field<&TavroFingerprint::Id>("id")
        .Field<&TavroFingerprint::Mods>("mods")
        .Field<&TavroFingerprint::Abtests>("abtests")
        .Field<&TavroFingerprint::SnapshotUrl>("snapshotUrl");
}

void CRMAction::Describe(TypeDescription<CRMAction> type) {
    type.Field<&CRMAction::Id>("id").Field<&CRMAction::Name>("name").Field<&CRMAction::Type>("type");
}
void CRMActions::Describe(TypeDescription<CRMActions> type) { type.Field<&CRMActions::Actions>("actions"); }

void TavroPendingChanges::PendingObjects::Describe(TypeDescription<PendingObjects> type) {
    type.Field<&PendingObjects::modifications>("modifications");
}
void TavroPendingChanges::Describe(TypeDescription<TavroPendingChanges> type) {
    type.Field<&TavroPendingChanges::overrideObjects>("overrideObjects").Field<&TavroPendingChanges::roots>("roots");
}
void TavroPendingChangesResponse::Describe(TypeDescription<TavroPendingChangesResponse> type) {
    type.Field<&TavroPendingChangesResponse::Href>("href")
        .Field<&TavroPendingChangesResponse::Id>("id")
        .Field<&TavroPendingChangesResponse::Data>("data");
}

void SubTrigger::Describe(TypeDescription<SubTrigger> type) {
    type.Field<&SubTrigger::Type>("type").Field<&SubTrigger::Actions>("actions");
}
void PlatformTrigger::Describe(TypeDescription<PlatformTrigger> type) {
    type.Field<&PlatformTrigger::SubTriggers>("subTriggers");
}
void ABTestGroup::Describe(TypeDescription<ABTestGroup> type) {
    type.Field<&ABTestGroup::ModulusResults>("modulusResults").Field<&ABTestGroup::Actions>("actions");
}
void UniversalLibraryTemplate::Describe(TypeDescription<UniversalLibraryTemplate> type) {
    type.Field<&UniversalLibraryTemplate::Libraries>("libraries")
        .Field<&UniversalLibraryTemplate::SdkLibraries>("sdkLibraries")
        .Field<&UniversalLibraryTemplate::ThirdPartyLibraries>("thirdPartyLibraries")
        .Field<&UniversalLibraryTemplate::GitSubmodules>("gitSubmodules")
        .Field<&UniversalLibraryTemplate::Version>("version")
        .Field<&UniversalLibraryTemplate::BundleName>("bundleName")
        .Field<&UniversalLibraryTemplate::Platform>("platform")
        .Field<&UniversalLibraryTemplate::PlatformVersion>("platformVersion")
        .Field<&UniversalLibraryTemplate::Target>("target");
}

}
