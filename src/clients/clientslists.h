#pragma once

class RecordLists;

void addClientsLists(RecordLists &lists);
