/*
 * Provides the download service and its adapter in a form that accepts each call and has no
 * effect, so callers need no special case for a platform without downloads.
 */
#pragma once

#include "GameServices/dlc/DLCAdapter.h"

#include "Foundation/Describe.h"

namespace gs::dlc {

// For platforms on which nothing is downloaded ahead. Does nothing, and raises no events.
class NullDLC final : public DLC, public Target {
public:
    static void Describe(TypeDescription<NullDLC> type);

    void Start(const OptionalText &, const Dictionary &, int32_t, bool) override {}
    // An empty result means that no path was found, so the caller has to be ready for nullopt.
    OptionalText ResolvePath(const std::string &, bool) override { return {}; }
    Listing GetDirectoryListing(const std::string &) override { return {}; }
    void SetFileDownloadPriority(const std::string &, int32_t, const std::string &) override {}
    void FetchManifest(const std::string &) override {}
};

// Stands in at the adapter level. It holds no state, so its methods may be called in any order,
// even before Init.
class NullDLCAdapter final : public DLCAdapter {
public:
    static void Describe(TypeDescription<NullDLCAdapter> type);

    void Init() override {}
    void Start(const std::string &, const OptionalText &, int32_t, bool) override {}
    OptionalText ResolvePath(const std::string &, bool) override { return {}; }
    DLC::Listing GetDirectoryListing(const std::string &) override { return {}; }
    void SetFileDownloadPriority(const std::string &, int32_t, const std::string &) override {}
    void ApplicationDidEnterBackground() override {}
    void FetchManifest(const std::string &) override {}
};

}
