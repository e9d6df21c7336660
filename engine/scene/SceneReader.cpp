/*
 * Builds objects from JSON in two passes. The first creates objects and components and fills in
 * their fields, while resolve queues the references with the place and object they came from. The
 * second, resolveAll, looks them up once the tree is complete, so a reference may name something
 * further down the file. Each template is read by a reader of its own, which settles its
 * references before the outer file applies changes to the instance. Place values on the stack
 * track the position in the file for error messages.
 */
#include "engine/scene/SceneReader.h"

#include <cctype>

#include "engine/assets/Assets.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {

// Serves one file, and resolveAll has to follow the reading. While members are read or references
// looked up, current_ is the object they belong to, from which relative paths start.
class SceneReader : public Reader {
public:
    /// `top` is what "/" stands for.
    SceneReader(std::string file, SceneObject& top) : Reader(std::move(file)), top_(top) {}

    void readChildren(const Json& list, SceneObject& parent) {
        if (!list.is_array()) fail("a list of objects is wanted");
        for (std::size_t i = 0; i < list.size(); ++i) {
            Place place(*this, "[" + std::to_string(i) + "]");
            if (!list[i].is_object()) fail("an object in braces is wanted");
            // Adopted before its members are read, so its parent already owns it when its own
            // children and components are added.
            readObject(list[i], parent.adopt(makeObject(list[i])));
        }
    }

    /// An instance of a template comes with what the template gives it.
    std::unique_ptr<SceneObject> makeObject(const Json& from) {
        auto named = from.find("template");
        if (named == from.end()) return std::make_unique<SceneObject>();
        std::string path;
        readField(*named, path, *this);
        return readTemplate(assets().json(path), path);
    }

    void readObject(const Json& from, SceneObject& object) {
        // Read ahead of the other members, wherever it stands, so that errors can name the object.
        // An instance that gives no name keeps that of its template.
        if (auto name = from.find("name"); name != from.end()) readField(*name, object.name, *this);
        Place place(*this, object.name.empty() ? "object" : object.name);
        // Objects inside a template instance don't pass through here, so a bare name doesn't find
        // them. They are reached through the instance, as in "Home/Icon".
        objects_.push_back(&object);
        // Put back at the end, because reading children comes through here again and the parent
        // may have members left to read.
        const auto outer = std::exchange(current_, &object);
        for (auto& [key, value] : from.items()) {
            Place member(*this, key);
            const std::string className = key.substr(0, key.find('#'));
            // A capital letter is enough to count as a component, so a misspelt class is reported
            // as an unknown class and not as an unknown member. The cast is needed because isupper
            // is undefined for negative values.
            if (std::isupper(static_cast<unsigned char>(key[0])) || ClassInfo::find(className))
                readComponent(key, value, object);
            else
                readProperty(key, value, object);
        }
        current_ = outer;
    }

    void resolve(const std::string& reference, std::function<bool(Object*)> accept) override {
        // The accept function is called much later, so whatever it fills in has to stay where it
        // is until resolveAll.
        pending_.push_back({reference, place(), current_, std::move(accept)});
    }

    /// Once everything is there.
    void resolveAll() {
        for (Pending& pending : pending_) {
            // Restores the position of the reference, so that an error points there and not at the
            // end of the file.
            Place at(*this, pending.place);
            current_ = pending.from;
            if (!offer(pending))
                fail("\"" + pending.reference + "\" is not of the class that is wanted here");
        }
    }

private:
    struct Pending {
        std::string reference;
        std::string place;
        SceneObject* from;
        std::function<bool(Object*)> accept;
    };

    void readProperty(const std::string& key, const Json& value, SceneObject& object) {
        // Both were used earlier: the name by readObject, the template by makeObject.
        if (key == "name" || key == "template") return;
        if (key == "tag") return readField(value, object.tag, *this);
        // In an instance these are added behind the children that the template gives.
        if (key == "children") return readChildren(value, object);
        if (key == "set") return readChanges(value, object);
        if (key == "active") {
            bool active = true;
            readField(value, active, *this);
            return object.setActive(active);
        }
        if (key == "position") {
            // Starts from the present position, so that any part readField leaves unwritten keeps
            // its value.
            Vec3 position = object.transform.localPosition();
            readField(value, position, *this);
            return object.transform.setLocalPosition(position);
        }
        if (key == "rotation") return readRotation(value, object);
        if (key == "scale") return readScale(value, object);
        fail("an object has no member of that name");
    }

    // A single number turns the object about the z axis: 15 becomes (0, 0, 15) degrees, which are
    // converted to radians for the quaternion.
    void readRotation(const Json& value, SceneObject& object) {
        Vec3 degrees(0);
        if (value.is_number())
            degrees.z = value.get<float>();
        else
            readField(value, degrees, *this);
        object.transform.setLocalRotation(Quat(glm::radians(degrees)));
    }

    // A single number scales x and y and leaves depth alone: 1.2 becomes (1.2, 1.2, 1).
    void readScale(const Json& value, SceneObject& object) {
        Vec3 scale(1);
        if (value.is_number())
            scale = Vec3(value.get<float>(), value.get<float>(), 1);
        else
            readField(value, scale, *this);
        object.transform.setLocalScale(scale);
    }

    void readComponent(const std::string& key, const Json& value, SceneObject& object) {
        const std::string className = key.substr(0, key.find('#'));
        const ClassInfo* info = ClassInfo::find(className);
        if (!info) fail("there is no class of that name");
        // An instance of a template has it already; then only the fields named here change.
        Component* component = className == key ? object.get(className) : nullptr;
        // A key with a number sign, such as "AudioSource#2", comes here with null and adds another
        // component, even where a template has given several.
        if (!component) component = &object.add(*info);
        readFields(value, *component);
    }

    void readFields(const Json& from, Component& component) {
        // A copy, because "enabled" goes through setEnabled and must be taken out before
        // readMembers looks at the rest.
        Json fields = from;
        if (auto enabled = fields.find("enabled"); enabled != fields.end()) {
            bool isOn = true;
            readField(*enabled, isOn, *this);
            component.setEnabled(isOn);
            fields.erase("enabled");
        }
        readMembers(fields, component, component.classInfo(), *this);
    }

    /// Changes to an instance of a template: "Icon:Image.picture", "Icon.active" …
    void readChanges(const Json& changes, SceneObject& instance) {
        if (!changes.is_object()) fail("a table of changes is wanted");
        for (auto& [key, value] : changes.items()) {
            Place place(*this, key);
            // The last dot separates the field, so object names may contain dots.
            // "Icon:Image.picture" splits into "Icon:Image" and "picture", then into the path
            // "Icon" and the class "Image". In ":Button.onClick" the path is empty and means the
            // instance itself.
            const auto dot = key.rfind('.');
            if (dot == key.npos) fail("this is not of the form \"child:Class.field\"");
            const std::string target = key.substr(0, dot), member = key.substr(dot + 1);
            const auto colon = target.find(':');
            const std::string path = target.substr(0, colon);
            SceneObject* object = path.empty() ? &instance : instance.child(path);
            if (!object) fail("the template has no object " + path);
            // References within a change start from the object that is changed, not from the
            // instance.
            const auto outer = std::exchange(current_, object);
            // Wrapped as a table of one member, so that readFields treats it like a component in
            // the file, "enabled" included.
            const Json change = {{member, value}};
            if (colon == target.npos) {
                readProperty(member, value, *object);
            } else {
                Component* component = object->get(target.substr(colon + 1));
                if (!component) fail("the template has no " + target.substr(colon + 1) + " there");
                readFields(change, *component);
            }
            current_ = outer;
        }
    }

    // References

    bool offer(const Pending& pending) {
        const std::string& reference = pending.reference;
        // Decided by the ending alone, before any object is looked for.
        if (reference.ends_with(".json")) return pending.accept(&assets().content(reference));
        const auto colon = reference.rfind(':');
        if (colon == 0) return pending.accept(onlyComponent(reference.substr(1)));
        // Without a colon the whole reference is the path, since substr up to npos takes
        // everything.
        SceneObject& object = findObject(reference.substr(0, colon));
        if (colon != reference.npos) {
            const std::string className = reference.substr(colon + 1);
            // An object is not among its own components, so its class needs a case of its own.
            if (className == "SceneObject") return pending.accept(&object);
            Component* component = object.get(className);
            if (!component) fail(object.path() + " has no " + className);
            return pending.accept(component);
        }
        // With no class given, the field decides: the object is offered first, then its components
        // in order, and the first one accepted is taken. "Panel" in a field that wants a Button
        // gives the first Button on Panel.
        if (pending.accept(&object)) return true;
        for (auto& component : object.components())
            if (pending.accept(component.get())) return true;
        return false;
    }

    // A component on the referring object wins, even if there are others elsewhere. Otherwise the
    // whole tree is searched, insides of template instances included, and a second match is an
    // error.
    Component* onlyComponent(const std::string& className) {
        if (Component* own = current_->get(className)) return own;
        Component* found = nullptr;
        top_.walk([&](SceneObject& object) {
            for (auto& component : object.components()) {
                if (component->classInfo().name != className) continue;
                if (found)
                    fail("there is more than one " + className + "; say which, as in \"Panel:" + className +
                         "\"");
                found = component.get();
            }
            return true;
        });
        if (!found) fail("there is no " + className + " in this file");
        return found;
    }

    SceneObject& findObject(const std::string& path) {
        SceneObject* found = nullptr;
        // "/Canvas/Panel" goes down from the top by "Canvas/Panel". A leading dot starts from the
        // referring object. Otherwise the first step is a name that must be unique in the file,
        // and the rest leads down from there.
        if (path.starts_with('/')) {
            found = path == "/" ? &top_ : top_.child(std::string_view(path).substr(1));
        } else if (path.starts_with('.')) {
            found = walkFrom(*current_, path);
        } else {
            const auto slash = path.find('/');
            found = onlyObject(path.substr(0, slash));
            if (found && slash != path.npos) found = found->child(std::string_view(path).substr(slash + 1));
        }
        if (!found) fail("there is no object " + path);
        return *found;
    }

    // "../Title" goes to the parent, then to its child "Title". An object at the top of a scene
    // has no parent to give, so ".." yields null there, which ends the loop and makes findObject
    // fail.
    static SceneObject* walkFrom(SceneObject& start, std::string_view path) {
        SceneObject* object = &start;
        while (object && !path.empty()) {
            const auto slash = path.find('/');
            const std::string_view step = path.substr(0, slash);
            if (step == "..")
                object = object->parent();
            else if (step != ".")
                object = object->child(step);
            path = slash == path.npos ? std::string_view() : path.substr(slash + 1);
        }
        return object;
    }

    SceneObject* onlyObject(const std::string& name) {
        SceneObject* found = nullptr;
        // Runs to the end even after a match, because a second object of that name has to be
        // reported.
        for (SceneObject* object : objects_) {
            if (object->name != name) continue;
            if (found) fail("there is more than one object named " + name + "; give its path");
            found = object;
        }
        return found;
    }

    SceneObject& top_;
    SceneObject* current_ = nullptr;
    std::vector<SceneObject*> objects_;  // those that this file itself names
    std::vector<Pending> pending_;
};

}  // namespace

void readScene(const Json& file, const std::string& path, SceneObject& root) {
    SceneReader reader(path, root);
    // The size check also refuses any further member beside "objects".
    if (!file.is_object() || file.size() != 1 || !file.contains("objects"))
        reader.fail("a scene is {\"objects\": [ … ]}");
    reader.readChildren(file["objects"], root);
    reader.resolveAll();
}

std::unique_ptr<SceneObject> readTemplate(const Json& file, const std::string& path) {
    constexpr int deepest = 50;
    static int depth = 0;
    // Lowers the count again on every way out, exceptions included. Templates nested 50 deep are
    // still read; the next level fails, which stops one that holds itself from recursing without
    // end. The count is shared by all calls without a lock, so templates must be read on one
    // thread at a time.
    const std::unique_ptr<int, void (*)(int*)> inside(&++depth, [](int* count) { --*count; });
    if (depth > deepest) Reader(path).fail("this template holds itself");
    if (!file.is_object()) Reader(path).fail("a template is one object in braces");
    // A template may itself be an instance of another one.
    auto root = std::make_unique<SceneObject>();
    // This first reader only fetches the base. Another follows because "/" has to mean the object
    // that comes from the base, not the empty one it replaces.
    if (file.contains("template")) root = SceneReader(path, *root).makeObject(file);
    SceneReader reader(path, *root);
    reader.readObject(file, *root);
    reader.resolveAll();
    return root;
}

}  // namespace engine
