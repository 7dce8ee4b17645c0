/*
 * Looks up a part of a screen by its path and reads whether it is active, its text, its sprite or
 * the names of its active children. The functions that take a path go through PartOf, so a wrong
 * path throws MissingReferenceError instead of giving a null.
 */
#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

// What the parts of a screen show. The path to a part, such as "Panel/Title", may begin at any object of the screen.
namespace Tarrowby {

inline Transform &PartOf(const Component &screen, const std::string &path) {
    // Inactive objects are searched too, so hidden parts can be found. If the path fits at several
    // levels, the first one found wins.
    for (const Transform *level : screen.GetComponentsInChildren<Transform>(true)) {
        if (Transform *part = level->Find(path))
            return *part;
    }
    throw MissingReferenceError(path);
}
inline bool IsShown(const Component &screen, const std::string &path) {
    return PartOf(screen, path).Host()->IsActiveInHierarchy();
}
inline std::string TextAt(const Component &screen, const std::string &path) {
    return PartOf(screen, path).GetComponent<Label>()->Text();
}
inline Sprite *PictureAt(const Component &screen, const std::string &path) {
    return PartOf(screen, path).GetComponent<Image>()->Sprite();
}
inline Sprite *PictureNamed(const std::string &file) { return ContentLoader::Current().Load<Sprite>(file).Get(); }
// Lists direct children; the result is empty while the part itself is hidden.
inline std::vector<std::string> ShownChildren(const Component &screen, const std::string &path) {
    std::vector<std::string> names;
    for (const Transform *child : PartOf(screen, path).Children()) {
        if (child->Host()->IsActiveInHierarchy())
            names.push_back(child->Name());
    }
    return names;
}

}
