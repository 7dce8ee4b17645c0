#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Norvex {

// An object that consists of component assets, which are found by class. Subclasses must inherit from it virtually.
class IComponentHolder {
public:
    virtual ~IComponentHolder() = default;
    virtual const std::vector<Owned<DataAsset>> &Components() const = 0;
    // An empty list, for holders that never have components.
    static const std::vector<Owned<DataAsset>> &NoComponents();

    // The first component of class T, or null.
    template <typename T>
    T *GetComponent() const {
        for (const Owned<DataAsset> &component : Components())
            if (T *found = dynamic_cast<T *>(component.get()))
                return found;
        return nullptr;
    }
};

// An asset with components. When it is loaded or copied from a template, it gets its own copies of the components.
class AssetComponentHolder : public DataAsset, public virtual IComponentHolder {
public:
    const std::vector<Owned<DataAsset>> &Components() const override { return components; }

    static void Describe(TypeDescription<AssetComponentHolder> type);

protected:
    void OnEnabled() override;

private:
    std::vector<Ref<DataAsset>> componentDefinitions;
    std::vector<Owned<DataAsset>> components;
};

}
