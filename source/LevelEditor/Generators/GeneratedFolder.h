#pragma once

#include "Engine/Utilities/Future.h"

#include <string>

namespace Hostside {
class Transform;
}

// The folders that generated levels go into.
namespace LevelEditor::GeneratedFolder {

// Makes the folder, or asks whether what it holds may go to the trash. True once it is there and empty, false where it
// can't be made. When the user wants to keep what there is, no answer ever comes.
std::shared_ptr<Norvex::Future<bool>> Open(const std::string &path, const Hostside::Transform *asker);

// While one lives, the project's trees stay as they are, and changes are told of at the end.
class QuietProject {
public:
    QuietProject();
    ~QuietProject();
    QuietProject(const QuietProject &) = delete;
    // Earlier than the trees, for who has more to do with the files.
    void TellChanges();

private:
    bool isTold = false;
};

}
