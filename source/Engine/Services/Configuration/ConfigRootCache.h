#pragma once

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Norvex {

// Finds the parts of the configuration, called roots, by their classes, and has them read again when they change.
class ConfigRootCache {
public:
    static void Describe(TypeDescription<ConfigRootCache> type);

    // If two handlers have the same root, or the same interface, the later one counts.
    void Initialize(const Dictionary &config, const std::vector<Ref<ConfigRootHandlerBase>> &roots);
    // Updates the roots to which the modified keys belong; all roots if keysModified is empty. An error is logged and
    // doesn't stop the others.
    void Update(const Dictionary &config, const std::vector<std::string> &keysModified);

    // Returns the root of class T, or the one that implements the interface T; null if there is none.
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

    // The roots, by their classes.
    std::vector<Entry> lookup;
    // The roots, by the interfaces that they implement.
    std::vector<Entry> interfaces;
};

}
