/*
 * Keeps the player's own social record in the file "socialrecord" of a given folder, behind an
 * interface that lets the client work with another store. There is no dirty mark as in the
 * profile's persister, because failed changes to the social graph are not repeated.
 */
#pragma once

#include "CommonSdk/Logging/LoggerManager.h"
#include "SocialFrameSdk/RecordFile.h"
#include "WendalSocialGraphSdk/SocialRecord.h"

namespace Kelvane::WendalSocialGraphSdk {

// The local copy of the player's own social record.
class ISocialGraphPersister {
public:
    virtual ~ISocialGraphPersister() = default;
    virtual void Save(SocialRecordPtr record) = 0;
    virtual SocialRecordPtr Load() = 0;
    virtual void Clear() = 0;
};

class SocialGraphPersister final : public ISocialGraphPersister {
public:
    explicit SocialGraphPersister(const std::filesystem::path &storagePath)
        : socialRecordFile(storagePath / "socialrecord", "social record",
                           CommonSdk::LoggerManager::GetLogger("Kelvane.WendalSocialGraphSdk.SocialGraphPersister")) {}

    void Save(SocialRecordPtr record) override { socialRecordFile.Save(std::move(record)); }
    // The client calls this once at its start, and again when fetching the record fails.
    SocialRecordPtr Load() override { return socialRecordFile.Load(); }
    void Clear() override { socialRecordFile.Clear(); }

private:
    SocialFrameSdk::RecordFile<SocialRecord> socialRecordFile;
};

}
