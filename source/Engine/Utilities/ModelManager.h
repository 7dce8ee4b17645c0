#pragma once

#include "Engine/Utilities/ComponentHolder.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Norvex {

// Finds the models of live events: by id, by class, or by the short name of their class. Lists are in the order in
// which the models came. The managers of the families derive from it virtually.
class IModelManager {
public:
    using ModelMap = std::vector<std::pair<std::string, std::shared_ptr<IComponentHolder>>>;

    virtual ~IModelManager() = default;
    virtual const ModelMap &Models() const = 0;

    // None when there is no such model.
    IComponentHolder *GetById(std::string_view key) const;
    // A model of another class is a CastError.
    template <typename T>
    T *GetById(std::string_view key) const {
        IComponentHolder *model = GetById(key);
        T *found = dynamic_cast<T *>(model);
        if (model && !found)
            throw CastError(Type::OfObject(*model).FullName() + " is not a " + Type::Of<T>().FullName());
        return found;
    }

    // Also models of derived classes.
    template <typename T>
    std::vector<T *> GetByType() const {
        std::vector<T *> found;
        for (const auto &[key, model] : Models())
            if (T *fitting = dynamic_cast<T *>(model.get()))
                found.push_back(fitting);
        return found;
    }
    template <typename T>
    T *GetFirst() const {
        const std::vector<T *> found = GetByType<T>();
        return found.empty() ? nullptr : found.front();
    }

    // Exactly of this class.
    std::vector<IComponentHolder *> GetByType(const Type &type) const;
    IComponentHolder *GetFirstByType(const Type &type) const;
    std::vector<IComponentHolder *> GetByTypeName(std::string_view typeName) const;
    IComponentHolder *GetFirstByTypeName(std::string_view typeName) const;
};

// The base of those who keep models; derived managers fill the table.
class AbstractModelManager : public virtual IModelManager {
public:
    const ModelMap &Models() const override { return models; }

protected:
    // In place of one with the same id.
    void SetModel(std::string_view key, std::shared_ptr<IComponentHolder> model);
    void RemoveModel(std::string_view key);

private:
    ModelMap models;
};

}
