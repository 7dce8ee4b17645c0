#pragma once

#include "StandIns/Backend/Administration/Administration.h"

namespace StandIns {

// The files that producers upload. A new file replaces the old one with the same path and type, such as "DLC". Loading
// a file by its address needs no key, since players do that.
class AdministrationFiles : public Service {
public:
    explicit AdministrationFiles(Frame &frame);

private:
    // The files of the folder that the query names, or all.
    Answer List(const Request &request, const std::string &environment);
    // The files whose path contains the query's "path", sorted by path.
    Answer Search(const Request &request, const std::string &environment);
    Answer Upload(const Request &request, const std::string &environment);
    // Stores the files of a ZIP archive below the path.
    Answer UploadBatch(const Request &request, const std::string &environment);
    Answer Serve(const Request &request);

    std::vector<Dictionary> Files(const Request &request, const std::string &environment);
    Dictionary Keep(const std::string &environment, const Dictionary &form, const std::string &path,
                    std::string_view content);
};

}
