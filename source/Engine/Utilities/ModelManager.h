#pragma once

#include "Engine/Utilities/ComponentHolder.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Norvex {

// Finds models of live events by id, class or short class name. Lists are in the order in which the models were added.
// Subclasses must inherit from it virtually.
class IModelManager {
public:
    using ModelMap = std::vector<std::pair<std::string, std::shared_ptr<IComponentHolder>>>;

    virtual ~IModelManager() = default;
    virtual const ModelMap &Models() const = 0;

    // Returns null if there is no such model.
    IComponentHolder *GetById(std::string_view key) const;
    // Throws a CastError if the model is of another class.
    template <typename T>
    T *GetById(std::string_view key) const {
        IComponentHolder *model = GetById(key);
        T *found = dynamic_cast<T *>(model);
        if (model && !found)
            throw CastError(Type::OfObject(*model).FullName() + " is not a " + Type::Of<T>().FullName());
        return found;
    }

    // Includes subclasses.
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

    // Excludes subclasses.
    std::vector<IComponentHolder *> GetByType(const Type &type) const;
    IComponentHolder *GetFirstByType(const Type &type) const;
    std::vector<IComponentHolder *> GetByTypeName(std::string_view typeName) const;
    IComponentHolder *GetFirstByTypeName(std::string_view typeName) const;
};

// Base class of managers that store models. Subclasses add them with SetModel.
class AbstractModelManager : public virtual IModelManager {
public:
    const ModelMap &Models() const override { return models; }

protected:
    // Adds the model, or replaces the one with this key.
    void SetModel(std::string_view key, std::shared_ptr<IComponentHolder> model);
    void RemoveModel(std::string_view key);

private:
    ModelMap models;
};

}
