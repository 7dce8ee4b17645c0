#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Norvex {

// The base of the assets that each know one kind of the server's commands to the game, and how to apply it.
class AbstractGameCommandAdapter : public DataAsset {
public:
    static void Describe(TypeDescription<AbstractGameCommandAdapter> type);
};

class IGameCommandManager {
public:
    virtual ~IGameCommandManager() = default;

    // The one that is registered under that class, else the first that derives from it, else none.
    template <std::derived_from<AbstractGameCommandAdapter> T>
    T *GetAdapter() const {
        return dynamic_cast<T *>(GetAdapter(Type::Of<T>()));
    }
    virtual AbstractGameCommandAdapter *GetAdapter(const Type &type) const = 0;
};

class GameCommandManager final : public IGameCommandManager {
public:
    struct Config {
        std::vector<std::pair<const Type *, Ref<AbstractGameCommandAdapter>>> Adapters;
    };

    explicit GameCommandManager(const Config &config) : config(config) {}
    static void Describe(TypeDescription<GameCommandManager> type);

    using IGameCommandManager::GetAdapter;
    AbstractGameCommandAdapter *GetAdapter(const Type &type) const override;

private:
    const Config config;
};

}
