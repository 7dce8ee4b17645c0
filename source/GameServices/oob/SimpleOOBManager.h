#pragma once

#include "GameServices/log/Logger.h"
#include "GameServices/oob/OOBManager.h"

namespace gs::oob {

// Calls the OOBSources in the order in which they were registered. If one throws, this is logged, and the others are
// still called.
class SimpleOOBManager : public di::Service, public OOBManager {
public:
    static constexpr std::string_view OOB_KEY = "_";

    static void Describe(TypeDescription<SimpleOOBManager> type);

    void Register(std::string_view key, OOBSource &source) override;
    void Unregister(std::string_view key) override;
    // Throws an APIError if the request is null, or already has out-of-band data.
    void ProcessRequest(const Dictionary &request) override;
    void ProcessResponse(const Dictionary &response) override;

private:
    struct Entry {
        std::string key;
        OOBSource *source;
    };

    const log::DefaultLogger logger = LoggerFactory::GetLogger<SimpleOOBManager>();
    std::vector<Entry> sources;
};

class NullOOBManager : public OOBManager {
public:
    static void Describe(TypeDescription<NullOOBManager> type);

    void Register(std::string_view, OOBSource &) override {}
    void Unregister(std::string_view) override {}
    void ProcessRequest(const Dictionary &) override {}
    void ProcessResponse(const Dictionary &) override {}
};

}
