#include "Foundation/Describe.h"
#include "GameServices/idmapper/IdMapper.h"
#include "GameServices/state/StateManager.h"

namespace gs::idmapper {

using async::AsyncOpHelper;
using async::Failure;
using async::Success;

class AsyncOpIdMapper final : public IdMapper {
public:
    AsyncOpIdMapper(async::AsyncOpManager &client, state::StateManager &stateManager)
        : client(client), stateManager(stateManager) {}

    void GetIdentity(Success success, Failure failure) override {
        const std::string own = stateManager.SocialId().value_or("");
        Connected(success, failure)->CallAsyncOp("idmapper.get", {{"ids", List{own}}}, [own](const Dictionary &answer) {
            return answer[own].AsDictionary();
        });
    }
    void GetIdentities(const List &ids, Success success, Failure failure) override {
        const auto helper = std::make_shared<AsyncOpHelper>(client, success, failure, &MapErrorCode);
        if (ids.IsEmpty())
            helper->CallSuccess(Dictionary());
        helper->CallAsyncOp("idmapper.get", {{"ids", ids}});
    }
    void AddMapping(std::string_view id, Success success, Failure failure) override {
        Connected(success, failure)->CallAsyncOp("idmapper.add", {{"to", id}});
    }
    void DeleteMapping(std::string_view id, Success success, Failure failure) override {
        Connected(success, failure)->CallAsyncOp("idmapper.del", {{"to", id}});
    }

    static void Describe(TypeDescription<AsyncOpIdMapper> type) {
        type.Constructor<async::AsyncOpManager &, state::StateManager &>();
    }

private:
    std::shared_ptr<AsyncOpHelper> Connected(const Success &success, const Failure &failure) const {
        const auto helper = std::make_shared<AsyncOpHelper>(client, success, failure, &MapErrorCode);
        helper->Ensure<UserNotSociallyConnectedError>(stateManager.IsSocialConnected());
        return helper;
    }

    static async::APIErrorPtr MapErrorCode(const async::AsyncOpError &error) {
        switch (error.Code) {
        case 1:
            return std::make_shared<GameIdMismatchError>(error.Message);
        case 2:
            return std::make_shared<IdentifierDoesNotExistError>(error.Message);
        case 3:
            return std::make_shared<NetworkPropertyNotFoundError>(error.Message);
        case 4:
            return std::make_shared<NetworkNotFoundError>(error.Message);
        case 5:
            return std::make_shared<UserNotSociallyConnectedError>();
        default:
            return nullptr;
        }
    }

    async::AsyncOpManager &client;
    state::StateManager &stateManager;
};
DESCRIBED_TYPE(AsyncOpIdMapper, "gs.idmapper.AsyncOpIdMapper")

}
