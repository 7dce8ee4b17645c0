#pragma once

#include "Engine/Utilities/Future.h"

#include <string>

namespace Hostside {
class Transform;
}

// The folders that generated levels go into.
namespace LevelEditor::GeneratedFolder {

// Makes the folder, or asks whether what it holds may go to the trash. The result is true once the folder is there and
// empty, and false if it can't be made. If the user wants to keep what there is, no result ever comes.
std::shared_ptr<Norvex::Future<bool>> Open(const std::string &path, const Hostside::Transform *asker);

// While such an object exists, the project's trees don't change, and changes to files are reported at its end.
class QuietProject {
public:
    QuietProject();
    ~QuietProject();
    QuietProject(const QuietProject &) = delete;
    // Reports the changes now, not only at the end, for callers that have more to do with the files.
    void TellChanges();

private:
    bool isTold = false;
};

}
