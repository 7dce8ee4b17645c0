/*
 * Turns identifiers in content into objects, and holds the loader that the whole program shares.
 * FindReference asks the registered kinds first, then the assets, and finally looks inside a
 * template. Enqueue hands loads to a queue that is made at the first request.
 */
#include "Hostside/Scene/ContentLoader.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Device/ContentFolder.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Template.h"

namespace Hostside {

static constinit ProcessWide<std::unique_ptr<ContentLoader>> loader([] {
    return std::make_unique<std::unique_ptr<ContentLoader>>(std::make_unique<ContentLoader>(ContentFolder()));
});

ContentLoader &ContentLoader::Current() { return *loader.Get(); }

void ContentLoader::SetFolder(const std::filesystem::path &folder) {
    // Destroys the former loader and its queue, so a reference from Current must not be kept
    // across this call.
    loader.Get() = std::make_unique<ContentLoader>(folder);
}

Object *ContentLoader::FindReference(const std::string &identifier, const Type &wanted) {
    if (Object *object = ContentKind::FindObject(identifier, wanted))
        return object;
    Object *found = AssetLoader::FindReference(identifier, wanted);
    const auto *asTemplate = dynamic_cast<Template *>(found);
    // A template is returned as it is if a Template or a base of it is wanted; for other types,
    // the object is picked from its tree.
    if (!asTemplate || Type::Of<Template>().DerivesFrom(wanted))
        return found;
    // The template may not have been read yet, but its objects are needed now.
    if (!asTemplate->Root())
        Load<Template>(identifier);
    return asTemplate->Root() ? ObjectTree::Pick(*asTemplate->Root(), wanted) : nullptr;
}

void ContentLoader::Enqueue(std::shared_ptr<AssetLoad> load) {
    if (!queue)
        queue = std::make_unique<AssetQueue>(*this);
    queue->Add(std::move(load));
}

void ContentLoader::Report(const std::string &problem) { Console::ContentError(problem); }

Object *ContentKind::FindObject(const std::string &identifier, const Type &wanted) {
    for (const ContentKind *kind = newest; kind; kind = kind->next) {
        if (!wanted.DerivesFrom(Type::Of(kind->base)))
            continue;
        if (Object *object = kind->find(identifier))
            return object;
    }
    return nullptr;
}

}
