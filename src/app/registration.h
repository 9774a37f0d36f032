// What data files may name, and what stands for the commands of a level: each folder has one function for both.
#pragma once

void registerEngine();
void registerCore();
void registerBoardMatching();
void registerBoardEngine();
void registerBoardSpecials();
void registerBoardObstacles();
void registerBoardRefill();
void registerBoardView();
void registerBoardBoosters();
void registerUiBinding();
void registerUiPopups();
void registerUiWallet();
void registerUiLevel();
void registerUiTutorials();
void registerUiDebug();
void registerUiLobby();
void registerUiRooms();
void registerGroups();
void registerShop();

void registerGame(); // all of them, and the services that a session starts
