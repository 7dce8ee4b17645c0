/*
 * Keeps uploaded files in the table keptFiles, the content as Base64 beside a JSON record that
 * describes it. Uploads pass through FieldsOf, which checks the form, and Keep, which writes the
 * row. Listings read just the records, so they don't load contents. Listing, searching and
 * uploading are registered with Administration, which hands over the environment; Serve is
 * registered with the frame itself and finds a file by its id alone.
 */
#include "StandIns/Backend/Administration/AdministrationFiles.h"

#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Bytes.h"
#include "GameServices/zip/ZipInputStream.h"

namespace StandIns {

// The form's fields, with the file's content under "file".
static Dictionary FieldsOf(const Request &request) {
    const Dictionary fields;
    for (const FormPart &part : request.form) {
        fields.Set(part.name, part.content);
        if (part.name == "file")
            fields.Set("fileName", part.fileName);
    }
    // Checks only that the fields are there. An empty path passes, and Upload takes it for the top
    // folder.
    for (const char *needed : {"type", "path", "gameId", "file"}) {
        if (!fields.Has(needed))
            throw Refusal(400, Format("The form has no \"{0}\"", needed));
    }
    return fields;
}

// Joins with exactly one slash and without a leading one: "/a/b/" and "c" give "a/b/c", "/" and
// "c" give "c". List trims its folder in the same way, so that stored paths and queries match.
static std::string Below(std::string_view folder, std::string_view name) {
    const std::string path = Trim(folder, "/");
    return path.empty() ? std::string(name) : path + "/" + std::string(name);
}

AdministrationFiles::AdministrationFiles(Frame &frame) : Service(frame) {
    // The id is what addresses contain, while the triple of environment, type and path is what an
    // upload replaces. The same path may exist once per environment and type.
    database.Define("CREATE TABLE IF NOT EXISTS keptFiles(id TEXT PRIMARY KEY, environment TEXT, type TEXT, path TEXT,"
                    " record JSON, content TEXT, UNIQUE(environment, type, path))");
    Administration &administration = frame.Get<Administration>();
    administration.OnPath("GET", "assets/list", std::bind_front(&AdministrationFiles::List, this));
    administration.OnPath("GET", "assets/search", std::bind_front(&AdministrationFiles::Search, this));
    administration.OnPath("POST", "assets/upload", std::bind_front(&AdministrationFiles::Upload, this));
    administration.OnPath("POST", "assets/batchUpload", std::bind_front(&AdministrationFiles::UploadBatch, this));
    frame.OnPath("GET", "/files/{id}", std::bind_front(&AdministrationFiles::Serve, this));
}

// Without a type in the query, this looks for files whose type is empty, not for files of all
// types.
std::vector<Dictionary> AdministrationFiles::Files(const Request &request, const std::string &environment) {
    std::vector<Dictionary> files;
    for (const Value &record : database.Column("SELECT record FROM keptFiles WHERE environment = ? AND type = ?"
                                               " ORDER BY path",
                                               {environment, request.Query("type").value_or("")}))
        files.push_back(record.AsDictionary());
    return files;
}

Answer AdministrationFiles::List(const Request &request, const std::string &environment) {
    const std::string folder = Trim(request.Query("path").value_or(""), "/");
    const Foundation::List found;
    for (const Dictionary &file : Files(request, environment)) {
        const std::string_view path = file["path"].AsText();
        // The slash keeps "dlc" from matching "dlc2/a.zip", while "dlc/a.zip" is found. A path
        // that equals the folder matches too, so a single file can be listed by its full path.
        if (folder.empty() || path == folder || path.starts_with(folder + "/"))
            found.Add(Administration::Envelope(file, std::string(file["url"].AsText())));
    }
    return Answer::OfJson(Dictionary{{"data", found}});
}

// Unlike List, returns the bare records without envelopes, in an object with the paths as keys. No
// two files collide there, because paths are unique within one environment and type.
Answer AdministrationFiles::Search(const Request &request, const std::string &environment) {
    const Dictionary found;
    for (const Dictionary &file : Files(request, environment)) {
        if (Contains(file["path"].AsText(), request.Query("path").value_or("")))
            found.Set(file["path"].AsText(), file);
    }
    return Answer::OfJson(found);
}

Dictionary AdministrationFiles::Keep(const std::string &environment, const Dictionary &form, const std::string &path,
                                     std::string_view content) {
    // A file that is already at this path passes on its id and creation time. Its address thus
    // stays valid and leads to the new content.
    const Dictionary present = database
                                   .Cell("SELECT record FROM keptFiles WHERE environment = ? AND type = ? AND path = ?",
                                         {environment, form["type"], path})
                                   .AsDictionary();
    const int64_t now = frame.Now().UnixMilliseconds();
    const std::string id = present ? std::string(present["id"].AsText()) : frame.NewId();
    // Size and MD5 describe the content itself, not the longer Base64 text in the table. The
    // address is fixed at the time of the upload.
    const Dictionary record{{"id", id},
                            {"createdAt", present ? present["createdAt"] : now},
                            {"createdBy", Administration::Author},
                            {"updatedAt", now},
                            {"updatedBy", Administration::Author},
                            {"gameId", form["gameId"]},
                            {"type", form["type"]},
                            {"path", path},
                            {"url", frame.Address() + "/files/" + id},
                            {"size", int64_t(content.size())},
                            {"md5", ToHex(Md5(content))}};
    // REPLACE removes the row that has the same id or the same environment, type and path before
    // it inserts the new one, so no second version remains.
    database.Run("REPLACE INTO keptFiles VALUES(?, ?, ?, ?, ?, ?)",
                 {id, environment, form["type"], path, record, ToBase64(content)});
    return Administration::Envelope(record, std::string(record["url"].AsText()));
}

// If the path names only a folder, the file keeps the name that it has on the producer's machine.
Answer AdministrationFiles::Upload(const Request &request, const std::string &environment) {
    const Dictionary form = FieldsOf(request);
    const std::string_view path = form["path"].AsText();
    // The path "a/" with the file name "b.zip" gives "a/b.zip", and an empty path gives "b.zip".
    // The path "a/c.zip" is taken as the full name, and the form's file name is ignored.
    const bool isFolder = path.empty() || path.ends_with('/');
    return Answer::OfJson(Keep(environment, form, isFolder ? Below(path, form["fileName"].AsText()) : Trim(path, "/"),
                               form["file"].AsText()));
}

Answer AdministrationFiles::UploadBatch(const Request &request, const std::string &environment) {
    // 64 << 20 is 67,108,864 bytes, the limit for all entries of the archive together.
    constexpr size_t mostBytes = 64 << 20;
    const Dictionary form = FieldsOf(request);
    gs::zip::ZipInputStream archive(std::make_shared<MemoryStream>(ByteView(form["file"].AsText()).Copy()));
    const Foundation::List uploaded;
    // Never exceeds mostBytes, since an entry is added only after it has been found to fit. The
    // limit is therefore checked by subtraction, which can't wrap around, while adding a huge
    // claimed size to the sum could.
    size_t bytes = 0;
    for (const std::string &name : archive.EntryNames()) {
        const gs::zip::ZipEntry *entry = archive.GetEntry(name);
        if (!entry || entry->IsDirectory())
            continue;
        // A compressed entry may claim too small a size, but then reading stops at that size.
        if (entry->UncompressedSize > mostBytes - bytes)
            throw Refusal(413, "The archive holds too much");
        bytes += entry->UncompressedSize;
        // Takes no name and reads the entry that GetEntry has selected, so the two calls must stay
        // paired within one pass of the loop.
        const Bytes content = archive.ReadToEnd();
        // The form's path is taken as a folder here even without a slash at its end, and folders
        // inside the archive remain part of the name.
        uploaded.Add(Keep(environment, form, Below(form["path"].AsText(), name), ByteView(content).Text()));
    }
    // The same list goes out under two names.
    return Answer::OfJson(Dictionary{{"data", uploaded}, {"uploadedAssets", uploaded}});
}

// Returns the file as plain bytes, never as a web page, which a browser would trust as much as the web console.
Answer AdministrationFiles::Serve(const Request &request) {
    const Value content = database.Cell("SELECT content FROM keptFiles WHERE id = ?", {request.arguments.at("id")});
    if (content.IsNull())
        throw Refusal(404, "There is no such file");
    const Bytes bytes = FromBase64(content.AsText());
    Answer answer = Answer::OfBytes(std::string(ByteView(bytes).Text()), "application/octet-stream");
    // Keeps browsers from guessing another type from the content.
    answer.headers["X-Content-Type-Options"] = "nosniff";
    return answer;
}

BACKEND_SERVICE(AdministrationFiles)

}
