// The game's server on this machine, for playing online by hand and for tests; it keeps everything in memory.

#include "files.h"

#include "engine/resources.h"
#include "server/game_server.h"

#include <httplib.h>

#include <charconv>
#include <future>
#include <iostream>
#include <mutex>

#include <sys/stat.h>

namespace fs = std::filesystem;

namespace {

constexpr const char* HELP = R"(game-server [--port N] [--levels DIR] [--documents DIR]

  --port N         listens there on this machine only: 8080 unless told otherwise, 0 takes a free one
  --levels DIR     hands out the level files of that folder
  --documents DIR  hands out the documents of that folder, above the game's own

Each request is one line: time, command, status. The server is steered by requests below /test/:

  answer    {"command":"getUserData","times":1,"status_code":6}
            the next requests are answered so; without "times" until this changes. In place of "status_code":
            "http":500 | "body":"x" | "type":"" | "gzip":"packed" | "gzip":"broken" | "close":true | "hold":true
  release   {"command":"getUserData"}
  put       {"device":"d1","profile":{...},"lastDeviceId":"d2"} | {"device":"d1","message":{"content":{"text":"","from":""}}}
            {"group":{"groupName":"","members":["d1","d2"]}} | {"offer":"starterPack","available":true,"expirationTime":3600}
            {"settings":{"appllicationUpdate":true,"releaseNotes":{},"rtba":true,"questDuration":60}}
  clock     {"add":3600}
  requests  lists what came so far
)";
constexpr int WRONG_OPTIONS = 2;
constexpr std::size_t WORKERS = 64; // each held reply and each idle connection keeps one

// The callback returns whether it could take the file; false ends the walk with an error that
// names it. Only .json files directly in the folder count, in whatever order the file system gives
// them.
template <class Use> void eachFile(const fs::path& folder, Use use) {
    if (!fs::is_directory(folder)) throw std::runtime_error(folder.string() + " is no folder");
    for (const auto& entry : fs::directory_iterator(folder))
        if (entry.path().extension() == ".json" && !use(entry.path()))
            throw std::runtime_error(entry.path().string() + " can't be read");
}

void addDocuments(server::Library& library, const fs::path& folder) {
    eachFile(folder, [&](const fs::path& path) { return library.addDocument(readFile(path)); });
}

void addLevels(server::Library& library, const fs::path& folder) {
    eachFile(folder, [&](const fs::path& path) {
        server::StoredLevel level;
        // What readJson returns is true on failure. JSON that can be read but holds no level is
        // refused in the same way.
        if (readJson(readFile(path), level) || !level.level) return false;
        struct stat file{};
        // A timestamp in the file itself is kept. Otherwise the file's last change is taken, in
        // seconds, and if stat fails the level stays without one.
        if (!level.timestamp && stat(path.c_str(), &file) == 0) // a game would never ask for one that is as old as time
            level.timestamp = static_cast<int>(file.st_mtime);
        library.addLevel(std::move(level));
        return true;
    });
}

// Carries requests from httplib's worker threads to the one GameServer and its replies back.
// bind() has to come before listen(), which then blocks. The game is held by reference and must
// outlive this object.
class Socket {
public:
    explicit Socket(GameServer& game) : game(game) {
        // httplib takes ownership of the pool, so nothing here deletes it.
        socket.new_task_queue = [] { return new httplib::ThreadPool(WORKERS); };
        socket.set_tcp_nodelay(true);
        // This replaces httplib's default options, which can set SO_REUSEPORT and so let two
        // servers share a port. SO_REUSEADDR alone still allows a restart soon after the last run.
        socket.set_socket_options([](socket_t handle) { // a second server on the same port has to fail
            const int yes = 1;
            setsockopt(handle, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        });
        socket.set_pre_routing_handler([](const auto& request, auto& response) { // no page in a browser may steer it, or fill it
            using Next = httplib::Server::HandlerResponse;
            // Unhandled sends the request on to the routes below; Handled ends it with the 403
            // before its body is read.
            if (!request.has_header("Origin") && !request.has_header("Sec-Fetch-Site")) return Next::Unhandled;
            response.status = 403;
            return Next::Handled;
        });
        socket.set_keep_alive_max_count(1); // or what a refused page sent along would be read as the next request
        const auto pass = [this](const auto& request, auto& response) { answer(request, request.body, response); };
        // What curl sends as a form may be as long as anything else only when it is read by hand.
        socket.Post(".*", [this](const auto& request, auto& response, const httplib::ContentReader& read) {
            std::string body;
            // request.body stays empty in a handler that gets a ContentReader, so the pieces are
            // gathered here. The true after the comma asks for the next one.
            read([&](const char* bytes, std::size_t count) { return body.append(bytes, count), true; });
            answer(request, std::move(body), response);
        });
        socket.Get(".*", pass).Put(".*", pass).Delete(".*", pass).Patch(".*", pass);
    }
    // For port 0 the system chooses, and its choice is returned so that main can print it.
    // bind_to_port only says whether it worked.
    int bind(int port) { // returns the port; -1: it is taken
        if (!port) return socket.bind_to_any_port("127.0.0.1");
        return socket.bind_to_port("127.0.0.1", port) ? port : -1;
    }
    void listen() { socket.listen_after_bind(); }

private:
    // Blocks its worker thread until the game replies, which may happen within receive() or later,
    // when another request releases a held reply.
    void answer(const httplib::Request& request, std::string body, httplib::Response& response) {
        // A promise can't be copied but a shared_ptr to it can, so the callback can be stored and
        // copied freely. It may be called only once: a second set_value throws.
        const auto promised = std::make_shared<std::promise<HttpReply>>();
        {
            // One request at a time enters the game. The lock ends with this block, before the
            // wait: kept any longer, a held reply would shut out the very request that releases
            // it.
            const std::lock_guard lock(guard);
            game.receive({request.method, request.path, std::move(body), request.get_header_value("Content-Type")},
                         [promised](HttpReply reply) { promised->set_value(std::move(reply)); });
        }
        const HttpReply reply = promised->get_future().get();
        // Status 0 means that the connection is to break. One byte is then promised and none
        // given, and the provider's false makes httplib give up the connection.
        response.status = reply.status ? reply.status : 200;
        if (reply.status)
            response.set_content(reply.body, reply.contentType.value_or(""));
        else
            response.set_content_provider(1, "text/plain", [](auto, auto, auto&) { return false; }); // breaks the connection off
    }

    GameServer& game;
    std::mutex guard;
    httplib::Server socket;
};

struct Options {
    int port = 8080;
    std::string levels, documents;
};
// Reads pairs of name and value; a later pair overwrites an earlier one of the same name. A last
// name without a value is treated like an empty value and refused.
Options readOptions(int count, char** words) {
    Options options;
    for (int i = 1; i < count; i += 2) {
        const std::string word = words[i], value = i + 1 < count ? words[i + 1] : "";
        // The number of a port has to reach this end: "80x" stops at the x and is refused.
        const char* const end = value.data() + value.size();
        if (value.empty()) throw std::invalid_argument(word + " needs a value.");
        if (word == "--levels")
            options.levels = value;
        else if (word == "--documents")
            options.documents = value;
        else if (word != "--port")
            throw std::invalid_argument("There is no option " + word + ".");
        else if (std::from_chars(value.data(), end, options.port).ptr != end || options.port < 0 || options.port > 65535)
            throw std::invalid_argument(value + " is no port.");
    }
    return options;
}

}

int main(int count, char** words) {
    if (count > 1 && std::string_view(words[1]) == "--help") {
        std::cout << HELP;
        return EXIT_SUCCESS;
    }
    try {
        const Options options = readOptions(count, words);
        GameServer game;
        game.report = [](const std::string& line) { std::cout << line << std::endl; };
        addDocuments(game.world.library, fs::path(resources::folder()) / "Data/Configs");
        if (!options.documents.empty()) addDocuments(game.world.library, options.documents);
        if (!options.levels.empty()) addLevels(game.world.library, options.levels);

        // The library is filled before the port opens, so no request meets half of it, and a bad
        // folder or file ends the program before it listens.
        Socket socket(game);
        const int port = socket.bind(options.port);
        if (port < 0) throw std::runtime_error("Port " + std::to_string(options.port) + " is taken: --port N chooses another.");
        // endl flushes, which matters because listen() blocks: a script that reads the port
        // through a pipe, as with --port 0, would otherwise wait for this line.
        std::cout << "listening on http://127.0.0.1:" << port << std::endl;
        socket.listen();
    } catch (const std::invalid_argument& wrong) {
        // This catch has to stand before the one for std::exception, from which invalid_argument
        // descends, or wrong options would end with EXIT_FAILURE.
        std::cerr << wrong.what() << '\n';
        return WRONG_OPTIONS;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return EXIT_FAILURE;
    }
}
