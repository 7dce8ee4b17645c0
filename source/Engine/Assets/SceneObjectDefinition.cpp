/*
 * Tells designers that two definitions share a key. The problem is placed at the later asset, or
 * goes to the console if DefinitionLookup's cast found the later definition to be no DataAsset.
 */
#include "Engine/Assets/SceneObjectDefinition.h"

#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Norvex {

void ReportTakenKey(const DataAsset *later, const DataAsset *first, const std::string &key) {
    const std::string problem = Format("{0} belongs to {1} already, which counts; give this one a key of its own", key,
                                       first ? first->Identifier() : "another definition");
    if (later)
        ContentLoader::Current().ReportProblem(*later, {}, problem);
    else
        Console::ContentError(problem);
}

}
