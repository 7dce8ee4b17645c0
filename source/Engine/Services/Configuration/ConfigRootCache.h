#pragma once

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Norvex {

// Knows which handler keeps which root, and reads the roots again when their part of the configuration changes.
class ConfigRootCache {
public:
    static void Describe(TypeDescription<ConfigRootCache> type);

    // Of two handlers for one root, or for one interface, the later counts.
    void Initialize(const Dictionary &config, const std::vector<Ref<ConfigRootHandlerBase>> &roots);
    // Those whose key one of the modified ones begins with; without any, all. One that fails is logged and stops
    // nobody.
    void Update(const Dictionary &config, const std::vector<std::string> &keysModified);

    // The root, or the one that implements the interface; none if there is no such one.
    template <typename T>
    T *TryGet() const {
        const auto handler = dynamic_cast<const IConfigRootHandler<T> *>(FindHandler(Type::Of<T>()));
        return handler ? handler->Data() : nullptr;
    }

private:
    struct Entry {
        const Type *type;
        Ref<ConfigRootHandlerBase> handler;
    };

    void AddAllTypes(const Type &rootType, ConfigRootHandlerBase &handler);
    const ConfigRootHandlerBase *FindHandler(const Type &type) const;

    // Root classes.
    std::vector<Entry> lookup;
    // And the interfaces that they implement, each with the handler of its class.
    std::vector<Entry> interfaces;
};

}
