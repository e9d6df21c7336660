/*
 * Keeps students in the cloud tree, one node for each user id, and turns the nodes into Student
 * values and back. find() goes straight to one node, while the searches by name or player read the
 * whole list through all(). The values are copies, so a change to one lasts only after store().
 */
#include "backend/Student.h"

#include <glib.h>

#include "shared/CloudNodes.h"

namespace Kelvaro::Backend {

namespace {

constexpr const char* students = "students";  // by user id

Student read(const Json& node) {
    Student student;
    // Stored keys that Student has no field for are passed over.
    engine::Reader reader(students, engine::Reader::Unknown::Skipped);
    engine::readField(node, student, reader);
    return student;
}

std::string withoutCapitals(const std::string& text) {
    // Case folding expects valid UTF-8, so invalid bytes are replaced first. GLib hands over both
    // strings, and they have to be released with g_free.
    const std::unique_ptr<char, void (*)(void*)> valid(g_utf8_make_valid(text.c_str(), -1), g_free);
    const std::unique_ptr<char, void (*)(void*)> folded(g_utf8_casefold(valid.get(), -1), g_free);
    return folded.get();
}

}  // namespace

std::optional<Student> Student::find(Request& request, const std::string& userId) {
    const Json node = request.tree.get({students, userId});
    return node.is_null() ? std::nullopt : std::optional(read(node));
}

std::vector<Student> Student::all(Request& request) {
    std::vector<Student> found;
    // With no students the node is null, and a loop over null runs zero times.
    for (const Json& node : request.tree.get({students})) found.push_back(read(node));
    return found;
}

std::optional<Student> Student::named(Request& request, const std::string& userName) {
    for (const Student& student : all(request))
        if (withoutCapitals(student.userName) == withoutCapitals(userName)) return student;
    return std::nullopt;
}

std::optional<Student> Student::playing(Request& request, const std::string& playerId) {
    for (const Student& student : all(request))
        if (student.ownerId == request.userId && student.playerId == playerId) return student;
    return std::nullopt;
}

void Student::store(Request& request) const {
    Json node;
    engine::writeField(*this, node);
    request.tree.set({students, userId}, node);
}

void Student::remove(Request& request) const {
    // Clears what is stored under the student's own user id; progress filed under the owner's id
    // isn't addressed here.
    request.tree.remove({students, userId});
    request.tree.remove({CloudNodes::users, userId});
    request.accounts.remove(userId);
}

}  // namespace Kelvaro::Backend
