#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Norvex {

// Something that is put together from component assets, which are found by class. Its kinds derive from it virtually.
class IComponentHolder {
public:
    virtual ~IComponentHolder() = default;
    virtual const std::vector<Owned<DataAsset>> &Components() const = 0;
    // For those that never have any.
    static const std::vector<Owned<DataAsset>> &NoComponents();

    // The first one that is a T, or none.
    template <typename T>
    T *GetComponent() const {
        for (const Owned<DataAsset> &component : Components())
            if (T *found = dynamic_cast<T *>(component.get()))
                return found;
        return nullptr;
    }
};

// A designers' asset with components. Each holder that comes to life, also one copied from a template, has copies of
// its own.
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
