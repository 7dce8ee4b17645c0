/*
 * Hands out the attachments of a wearable and describes the wardrobe's assets to the type system.
 * The old system answers at once from the direct references. The new one loads weak references in
 * one batch through a loader that the piece keeps, and then either passes on the complete set or
 * logs an error with the outcome of each asset. A caller thus gets all attachments or no call at
 * all, and can't count on an answer.
 */
#include "Game/Pets/Wardrobe/Wearables.h"

#include "Engine/Assets/BatchedAssetLoader.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using Batch = Norvex::BatchedLoadRequest::Context;

void WearableDefinition::GetAttachments(bool useNewAttachmentSystem, const AttachmentsCallback &callback) {
    if (!useNewAttachmentSystem)
        return callback(attachments);
    // Built on the first call and reused afterwards, so the references are read into it just once.
    if (!batchedAssetLoader) {
        std::vector<WeakReference> references;
        // Keeps the order of the references, because the answer below matches loaded assets to
        // them by index.
        for (const AttachmentDefinitionReference &reference : newModelAttachmentAssetReferences)
            references.push_back(reference.attachmentDefinitionAsset);
        batchedAssetLoader = std::make_shared<Norvex::BatchedAssetLoader<AttachmentDefinition>>(references);
    }
    // Serves two paths: the loader's own failure, and a batch that the answer fills in after
    // finding gaps.
    const auto report = [this](const Batch &batch) {
        const auto names = [](const char *label, const std::vector<std::string> &infos) {
            return label + Join(", ", infos);
        };
        const std::vector<std::string> parts{
            "WearableName:" + Name(),
            names("Loadables:", batch.LoadablesAnalyticsInfo),
            names("LoadableSuccess:", batch.SuccessAnalyticsInfos),
            names("LoadableCanceled:", batch.CanceledAnalyticsInfos),
            names("LoadableFailed:", batch.FailedAnalyticsInfo),
            Format("TotalCount:{0}", batch.LoadablesAnalyticsInfo.size()),
            Format("CompletedCount:{0}", batch.SuccessAnalyticsInfos.size()),
            Format("CanceledCount:{0}", batch.CanceledAnalyticsInfos.size()),
            Format("FailedCount:{0}", batch.FailedAnalyticsInfo.size()),
        };
        Norvex::Services::GetLogger<WearableDefinition>().Error("WearableDefinition load failed - args:{0}",
                                                                Join(";", parts));
    };
    // Checks each asset itself, because the loader also counts missing ones as loaded.
    const auto answer = [this, callback, report](const AttachmentSet::Definitions &loaded) {
        Batch batch;
        for (size_t i = 0; i < loaded.size(); ++i) {
            const auto &reference = newModelAttachmentAssetReferences[i].attachmentDefinitionAsset;
            batch.LoadablesAnalyticsInfo.push_back(reference.Identifier());
            (loaded[i] ? batch.SuccessAnalyticsInfos : batch.FailedAnalyticsInfo).push_back(reference.Identifier());
        }
        // One gap is enough to withhold the whole set. With three references and the second one
        // null, the log says TotalCount 3, CompletedCount 2 and FailedCount 1. An empty list has
        // no gaps, so the callback gets it.
        if (batch.FailedAnalyticsInfo.empty())
            callback(loaded);
        else
            report(batch);
    };
    batchedAssetLoader->GetAssets({this, answer}, {this, report});
}

void WearableSlotId::Describe(TypeDescription<WearableSlotId> type) { type.Base<DataId>(); }
void WearableDefinition::AttachmentDefinitionReference::Describe(TypeDescription<AttachmentDefinitionReference> type) {
    type.Fields<&AttachmentDefinitionReference::attachmentDefinitionAsset>();
}
// The loader is left out, as GetAttachments makes it when needed.
void WearableDefinition::Describe(TypeDescription<WearableDefinition> type) {
    type.Base<DataId>()
        .Fields<&WearableDefinition::slot, &WearableDefinition::uiSprite, &WearableDefinition::available,
                &WearableDefinition::attachments, &WearableDefinition::newModelAttachmentAssetReferences,
                &WearableDefinition::source, &WearableDefinition::version>();
}
void WearableCollectionDefinition::Describe(TypeDescription<WearableCollectionDefinition> type) {
    using Self = WearableCollectionDefinition;
    type.Base<DataId>()
        .Fields<&Self::nameKey, &Self::source, &Self::wearables, &Self::version, &Self::uiFullCollectionSprite>();
}
void WearableCategoryDefinition::Describe(TypeDescription<WearableCategoryDefinition> type) {
    using Self = WearableCategoryDefinition;
    type.Base<DataId>().Fields<&Self::nameKey, &Self::collections, &Self::eventCategory>();
}
DESCRIBED_TYPE(WearableSlotId, "Tarrowby.WearableSlotId")
DESCRIBED_TYPE(WearableDefinition, "Tarrowby.WearableDefinition")
DESCRIBED_TYPE(WearableCollectionDefinition, "Tarrowby.WearableCollectionDefinition")
DESCRIBED_TYPE(WearableCategoryDefinition, "Tarrowby.WearableCategoryDefinition")

}
