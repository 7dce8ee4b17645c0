#include "Foundation/Describe.h"
#include "GameServices/clan/ClanManager.h"

namespace gs::clan {

class NullClanManager final : public ClanManager {
public:
    bool syncing() const override { return false; }
    OptionalText userId() const override { return {}; }
    Dictionary bans() const override { return {}; }
    Dictionary invites() const override { return {}; }
    Dictionary requests() const override { return {}; }
    ClanPtr currentClan() const override { return nullptr; }

    void create(const OptionalText &, const Dictionary &, Created, Failure failure) override {
        failure(APIError("NullClanManager does not support create"));
    }
    void search(const List &, const List &, int32_t, int32_t, Found, Failure failure) override {
        failure(APIError("NullClanManager does not support search"));
    }
    void syncUser() override {}

    async::APIErrorPtr mapErrorCode(const async::AsyncOpError &) override { return nullptr; }
    void flush() override {}
    ClanPtr createLocal(const Dictionary &) override { return nullptr; }

    static void Describe(TypeDescription<NullClanManager> type) { type.Constructor<>(); }
};
DESCRIBED_TYPE(NullClanManager, "gs.clan.NullClanManager")

}
