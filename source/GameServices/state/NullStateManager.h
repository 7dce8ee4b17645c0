/*
 * Fulfils the StateManager interface without keeping or sending anything, so callers must cope
 * with null trees and missing ids.
 */
#pragma once

#include "Foundation/Types.h"
#include "GameServices/state/StateManager.h"

namespace gs::state {

// Has no state, takes every call and never answers.
class NullStateManager : public StateManager {
public:
    static void Describe(TypeDescription<NullStateManager> type);

    Dictionary UserState() const override { return nullptr; }
    Dictionary State() const override { return nullptr; }
    void Update() override {}
    void SyncOp(std::string_view, const Dictionary &) override {}
    // Drops the callback without calling it: code that continues only in the callback never
    // continues.
    void AsyncOp(std::string_view, const Dictionary &, Delegate<void(bool)>) override {}

    OptionalText SocialId() const override { return {}; }
    void SetSocialId(const OptionalText &) override {}
    void ForceSetLocalStateSocialId(const OptionalText &) override {}
    bool IsSocialConnected() const override { return false; }
    OptionalText SocialNetwork() const override { return {}; }
    OptionalText SocialNetworkId() const override { return {}; }
    // As with AsyncOp, the callback is never called, not even with an error or a time-out.
    void Migrate(const std::string &, const std::string &, MigrationCallback, int32_t = -1) override {}
};

}
