/*
 * Takes the place of a working network when requests must fail. Callbacks run before Load, Get or
 * Post returns, so a caller must have its own state ready before the call. Get and both forms of
 * Post need just the id and the callback, and share Refuse.
 */
#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"
#include "GameServices/net/Network.h"

namespace gs::net {

// Fails every request within the call.
class OfflineNetwork : public Network, public Target {
public:
    static void Describe(TypeDescription<OfflineNetwork> type);

    void Load(NetworkRequest request) override;
    // No request outlasts its call, so there is nothing to cancel.
    void Cancel(uint32_t) override {}
    void Get(std::string_view id, std::string_view, const Dictionary &, float, NetworkCallback callback,
             bool = false) override {
        Refuse(id, callback);
    }
    void Post(std::string_view id, std::string_view, const Dictionary &, const Dictionary &, float,
              NetworkCallback callback) override {
        Refuse(id, callback);
    }
    void Post(std::string_view id, std::string_view, const Dictionary &, const Bytes &, float, NetworkCallback callback,
              const Dictionary & = nullptr) override {
        Refuse(id, callback);
    }

private:
    static void Refuse(std::string_view id, const NetworkCallback &callback);
};

}
