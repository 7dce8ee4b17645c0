/*
 * Chooses and makes the templates for arrays, lists, dictionaries and enumerations.
 * TemplateBuilderChain asks its builders in a fixed order, and the first whose accepts() agrees is
 * the one selected to build. The container builders get the element's template from the registry,
 * which may have to build that one too, so nested types are resolved by recursion. Builders hold
 * only a reference to the registry, which must outlive them.
 */
#include "GameServices/msgpack/templates/TemplateBuilders.h"

#include "GameServices/log/Logger.h"
#include "GameServices/msgpack/templates/CompositeTemplates.h"
#include "GameServices/msgpack/templates/PrimitiveTemplate.h"
#include "GameServices/msgpack/templates/ReflectionTemplateBuilder.h"
#include "GameServices/msgpack/templates/TemplateRegistry.h"

namespace gs::msgpack {

using Foundation::Detail::EnumField;
using Foundation::Detail::ListField;
using Foundation::Detail::MapField;

bool AbstractTemplateBuilder::matchType(const DataType &type, bool requireAttribute) const {
    if (!accepts(type, requireAttribute))
        return false;
    LoggerFactory::GetLogger(Type::OfObject(*this)).Info("matched type: {0}", type.Name());
    return true;
}

std::shared_ptr<const Template<>> AbstractTemplateBuilder::buildTemplate(const DataType &type,
                                                                         const MemberList &) const {
    // The builders in this file inherit this overload, so passing them a member list fails. Only a
    // builder that overrides it can work from chosen members.
    throw NotImplementedError(type.Name());
}

void AbstractTemplateBuilder::writeTemplate(const DataType &type, std::string_view) const {
    throw NotImplementedError("writeTemplate for " + type.Class().FullName());
}

static const Template<> *PrimitiveArrayTemplateOf(const DataType &type) {
    // Searches just the second half of PrimitiveTemplates(), so the array entries must fill
    // exactly that half: of 10 entries, the last 5 are compared. An entry added on one side only
    // would shift the boundary.
    for (const auto &[primitive, shared] : PrimitiveTemplates().last(PrimitiveTemplates().size() / 2))
        if (primitive == type)
            return shared;
    return nullptr;
}

bool ArrayTemplateBuilder::accepts(const DataType &type, bool) const {
    // DataType::Of gives a std::vector of a primitive no FieldType, so As() returns null for it
    // and only the comparison with the shared templates recognizes it.
    return (type.As<ListField>() && type.As<ListField>()->IsArray()) || PrimitiveArrayTemplateOf(type);
}

std::shared_ptr<const Template<>> ArrayTemplateBuilder::buildTemplate(const DataType &type) const {
    // An empty owner makes this a pointer that never deletes the shared template, even when the
    // registry drops it.
    if (const Template<> *shared = PrimitiveArrayTemplateOf(type))
        return {std::shared_ptr<void>(), shared};
    return std::make_shared<ArrayTemplate>(type, registry.lookup(Require(type.As<ListField>()).ElementType()));
}

bool ListTemplateBuilder::accepts(const DataType &type, bool) const { return type.As<ListField>(); }

std::shared_ptr<const Template<>> ListTemplateBuilder::buildTemplate(const DataType &type) const {
    return std::make_shared<ListTemplate>(type, registry.lookup(Require(type.As<ListField>()).ElementType()));
}

bool DictionaryTemplateBuilder::accepts(const DataType &type, bool) const { return type.As<MapField>(); }

std::shared_ptr<const Template<>> DictionaryTemplateBuilder::buildTemplate(const DataType &type) const {
    return std::make_shared<DictionaryTemplate>(type, registry.lookup(Require(type.As<MapField>()).ElementType()));
}

bool EnumTemplateBuilder::accepts(const DataType &type, bool) const { return type.As<EnumField>(); }

std::shared_ptr<const Template<>> EnumTemplateBuilder::buildTemplate(const DataType &type) const {
    return std::make_shared<EnumTemplate>(type, registry.lookup(DataType::Of<int32_t>()));
}

void TemplateBuilderChain::reset(TemplateRegistry &registry) {
    // Destroys the old builders, so pointers that select() returned earlier become invalid.
    templateBuilders.clear();
    // Must come before ListTemplateBuilder, which accepts every ListField and would take the
    // arrays as well.
    templateBuilders.push_back(std::make_unique<ArrayTemplateBuilder>(registry));
    templateBuilders.push_back(std::make_unique<ListTemplateBuilder>(registry));
    templateBuilders.push_back(std::make_unique<DictionaryTemplateBuilder>(registry));
    templateBuilders.push_back(std::make_unique<EnumTemplateBuilder>(registry));
    templateBuilders.push_back(std::make_unique<ReflectionTemplateBuilder>(registry));
}

// The chain keeps ownership of the returned builder.
const TemplateBuilder *TemplateBuilderChain::select(const DataType &type, bool requireAttribute) const {
    for (const auto &builder : templateBuilders)
        if (builder->matchType(type, requireAttribute))
            return builder.get();
    return nullptr;
}

}
