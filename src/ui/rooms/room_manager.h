#pragma once

#include <string>
#include <vector>

struct RoomAssetsData;
struct RoomData;
struct RoomsData;

class IRoomManager { // which room is being furnished
public:
    virtual ~IRoomManager() = default;
    virtual int currentRoomNumber() const = 0;
    virtual void saveRoomData(int number) = 0; // 0 or less: the first one
};

class RoomManager : public IRoomManager { // the choice isn't kept beyond the run
public:
    int currentRoomNumber() const override { return number; }
    void saveRoomData(int chosen) override { number = chosen > 0 ? chosen : 1; }

private:
    int number = 1;
};

namespace rooms {                                // what the game has, and how far the player is
std::vector<std::string> names();                // of all rooms, the first one's first
std::vector<RoomAssetsData> boxesOf(int number); // what each of them brings; none: there is no such room
int lastBoxOpened(const RoomData& room);         // its place in the list; -1: none
bool isFinished(const RoomData& room);           // every box is opened, and what the last one brought stands in its place
void enter(int number);                          // its scene begins
RoomData* roomToFurnish(RoomsData& rooms);       // whoever has finished all opens the next one; none: the game has no more
}
