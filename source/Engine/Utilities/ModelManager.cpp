/*
 * Searches an ordered list of keyed models by key, exact class or class name. The lookups read the
 * list through Models(), while SetModel and RemoveModel change the one that AbstractModelManager
 * stores. Returned pointers don't own their models, so they are valid only while something still
 * holds the model.
 */
#include "Engine/Utilities/ModelManager.h"

#include <algorithm>

namespace Norvex {

namespace {

// The condition gets the model's actual class. Models are dereferenced here, so none in the list
// may be null.
template <typename Condition>
std::vector<IComponentHolder *> Filter(const IModelManager::ModelMap &models, Condition fits) {
    std::vector<IComponentHolder *> found;
    for (const auto &[key, model] : models)
        if (fits(Type::OfObject(*model)))
            found.push_back(model.get());
    return found;
}

IComponentHolder *First(const std::vector<IComponentHolder *> &models) {
    return models.empty() ? nullptr : models.front();
}

}

IComponentHolder *IModelManager::GetById(std::string_view key) const {
    const ModelMap &models = Models();
    const auto found = std::ranges::find(models, key, &ModelMap::value_type::first);
    return found == models.end() ? nullptr : found->second.get();
}

std::vector<IComponentHolder *> IModelManager::GetByType(const Type &type) const {
    // Compares the addresses of the type objects, so a model of a derived class doesn't fit.
    return Filter(Models(), [&](const Type &modelType) { return &modelType == &type; });
}

IComponentHolder *IModelManager::GetFirstByType(const Type &type) const { return First(GetByType(type)); }

std::vector<IComponentHolder *> IModelManager::GetByTypeName(std::string_view typeName) const {
    return Filter(Models(), [&](const Type &modelType) { return modelType.Name() == typeName; });
}

IComponentHolder *IModelManager::GetFirstByTypeName(std::string_view typeName) const {
    return First(GetByTypeName(typeName));
}

// A replaced model keeps its place: after adding a, b and a new a, the order is still a, b.
void AbstractModelManager::SetModel(std::string_view key, std::shared_ptr<IComponentHolder> model) {
    const auto known = std::ranges::find(models, key, &ModelMap::value_type::first);
    if (known == models.end())
        models.emplace_back(key, std::move(model));
    else
        known->second = std::move(model);
}

void AbstractModelManager::RemoveModel(std::string_view key) {
    std::erase_if(models, [&](const auto &entry) { return entry.first == key; });
}

}
