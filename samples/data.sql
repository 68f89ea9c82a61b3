-- The rows of the sample database: the same ones at every build.

BEGIN;

INSERT INTO department (dept_id, dept_name, manager_id, location) VALUES
    (100, 'Research',           1,  'Lyon'),
    (200, 'Engineering',        2,  'Rotterdam'),
    (300, 'Production',         3,  'Rotterdam'),
    (400, 'Quality',            4,  'Porto'),
    (500, 'Sales',              5,  'Lyon'),
    (600, 'Marketing',          6,  'Dublin'),
    (700, 'Finance',            7,  'Dublin'),
    (800, 'People and Culture', 8,  'Lyon');

CREATE TEMP TABLE woman (no INTEGER PRIMARY KEY, name);
INSERT INTO woman (name) VALUES
    ('Amelia'), ('Beatriz'), ('Chloé'), ('Dana'), ('Elif'), ('Freya'), ('Grace'), ('Hanna'),
    ('Inês'), ('Julia'), ('Katarzyna'), ('Leila'), ('Maeve'), ('Nora'), ('Olga'), ('Priya');
CREATE TEMP TABLE man (no INTEGER PRIMARY KEY, name);
INSERT INTO man (name) VALUES
    ('Adrian'), ('Bruno'), ('Cormac'), ('Daan'), ('Émile'), ('Farid'), ('Gustav'), ('Hugo'),
    ('Ivan'), ('João'), ('Karim'), ('Lars'), ('Mateusz'), ('Niall'), ('Oscar'), ('Pavel');
CREATE TEMP TABLE family (no INTEGER PRIMARY KEY, name);
INSERT INTO family (name) VALUES
    ('Almeida'), ('Bakker'), ('Byrne'), ('Carvalho'), ('Dubois'), ('Eriksen'), ('Fontaine'),
    ('Garnier'), ('Haddad'), ('Jansen'), ('Kowalska'), ('Lindqvist'), ('Moreau'), ('Novák'),
    ('O''Connor'), ('Petit'), ('Quinn'), ('Rahman'), ('Santos'), ('Tanaka'), ('Ueda'), ('Visser'),
    ('Walsh');

WITH RECURSIVE person (id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM person WHERE id < 72)
INSERT INTO employee
SELECT id,
       CASE id % 2 WHEN 1 THEN (SELECT name FROM woman WHERE no = 1 + id / 2 * 5 % 16)
                   ELSE (SELECT name FROM man WHERE no = 1 + id / 2 * 3 % 16) END
           || ' ' || (SELECT name FROM family WHERE no = 1 + id * 7 % 23),
       CASE WHEN id > 8 AND id % 9 = 0 THEN 'T' ELSE 'A' END,
       CASE WHEN id <= 8 THEN 78000 + id * 1350 ELSE 31500 + id * 7919 % 38000 / 50 * 50 END
           + CASE id % 5 WHEN 0 THEN 0.5 ELSE 0 END,
       CASE WHEN id <= 8 THEN id ELSE 1 + id * 5 % 13 % 8 END * 100,
       date('2009-03-02', (id * 397 % 5400) || ' days'),
       CASE id % 2 WHEN 1 THEN 'F' ELSE 'M' END,
       CASE WHEN id % 12 = 0 THEN NULL
            ELSE CASE id % 2 WHEN 1 THEN 'woman' ELSE 'man' END || (1 + id / 2 % 3) || '.svg' END,
       CASE id % 6 WHEN 1 THEN 'Leads the weekly planning round.'
                   WHEN 4 THEN 'Works from home on Fridays.' || char(10) || 'First aider.' END
FROM person;

INSERT INTO customer (customer_id, customer_name, city, country, phone) VALUES
    (1001, 'Atelier Beaumont',        'Paris',      'France',      '+33 1 5550 0101'),
    (1002, 'Café des Arts',           'Lyon',       'France',      '+33 4 5550 0102'),
    (1003, 'Librairie du Quai',       'Nantes',     'France',      '+33 2 5550 0103'),
    (1004, 'Maison Verger',           'Lille',      'France',      NULL),
    (1005, 'Noordzee Logistiek',      'Rotterdam',  'Netherlands', '+31 10 555 0105'),
    (1006, 'De Groene Tafel',         'Utrecht',    'Netherlands', '+31 30 555 0106'),
    (1007, 'Studio Kanaal',           'Amsterdam',  'Netherlands', '+31 20 555 0107'),
    (1008, 'Van Dijk & Zonen',        'Eindhoven',  'Netherlands', '+31 40 555 0108'),
    (1009, 'Harbour Street Books',    'Dublin',     'Ireland',     '+353 1 555 0109'),
    (1010, 'Shannon Dental Practice', 'Limerick',   'Ireland',     '+353 61 555 0110'),
    (1011, 'The Copper Kettle',       'Cork',       'Ireland',     '+353 21 555 0111'),
    (1012, 'Galway Bay Surveyors',    'Galway',     'Ireland',     NULL),
    (1013, 'Casa do Livro',           'Porto',      'Portugal',    '+351 22 555 0113'),
    (1014, 'Oficina Azul',            'Lisbon',     'Portugal',    '+351 21 555 0114'),
    (1015, 'Quinta da Ribeira',       'Coimbra',    'Portugal',    '+351 23 555 0115'),
    (1016, 'Escola Nova',             'Braga',      'Portugal',    '+351 25 555 0116'),
    (1017, 'Nordlicht Architekten',   'Hamburg',    'Germany',     '+49 40 5550 117'),
    (1018, 'Müller Feinmechanik',     'Stuttgart',  'Germany',     '+49 711 5550 118'),
    (1019, 'Praxis am Park',          'Leipzig',    'Germany',     '+49 341 5550 119'),
    (1020, 'Weber Verlag',            'Cologne',    'Germany',     '+49 221 5550 120'),
    (1021, 'Fjord Rederi',            'Bergen',     'Norway',      '+47 55 50 01 21'),
    (1022, 'Lofoten Sea Tours',       'Svolvær',    'Norway',      '+47 76 50 01 22'),
    (1023, 'Oslo Designkontor',       'Oslo',       'Norway',      '+47 22 50 01 23'),
    (1024, 'Trøndelag Bakeri',        'Trondheim',  'Norway',      NULL);

INSERT INTO product (product_id, product_name, category, unit_price) VALUES
    (1,  'Desk, birch, 160 cm',         'Desks',    389.00),
    (2,  'Desk, oak, 180 cm',           'Desks',    549.00),
    (3,  'Standing desk, electric',     'Desks',    729.50),
    (4,  'Corner desk, white',          'Desks',    459.00),
    (5,  'Writing table, folding',      'Desks',    149.90),
    (6,  'Office chair, mesh',          'Chairs',   219.00),
    (7,  'Office chair, leather',       'Chairs',   399.00),
    (8,  'Visitor chair, stackable',    'Chairs',    74.90),
    (9,  'Stool, height-adjustable',    'Chairs',   129.00),
    (10, 'Lounge chair, wool',          'Chairs',   585.00),
    (11, 'Bookcase, five shelves',      'Storage',  179.00),
    (12, 'Filing cabinet, steel',       'Storage',  238.50),
    (13, 'Drawer unit on castors',      'Storage',  119.00),
    (14, 'Wall shelf, oak, 80 cm',      'Storage',   49.90),
    (15, 'Locker, four doors',          'Storage',  325.00),
    (16, 'Desk lamp, LED',              'Lighting',  59.90),
    (17, 'Floor lamp, linen',           'Lighting', 139.00),
    (18, 'Pendant lamp, brass',         'Lighting', 189.00),
    (19, 'Clip lamp',                   'Lighting',  24.50),
    (20, 'Light panel, 60 x 60 cm',     'Lighting',  95.00);

CREATE TEMP TABLE seller (no INTEGER PRIMARY KEY, emp_id);
INSERT INTO seller (emp_id)
SELECT emp_id FROM employee WHERE dept_id = 500 AND status = 'A' ORDER BY emp_id;

WITH RECURSIVE purchase (id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM purchase WHERE id < 220)
INSERT INTO sales_order (order_id, customer_id, order_date, emp_id, status)
SELECT 5000 + id,
       1001 + id * 17 % 59 % 24,
       date('2023-01-09', (id * 3 + id % 4) || ' days'),
       (SELECT emp_id FROM seller WHERE no = 1 + id * 5 % 11 % (SELECT count(*) FROM seller)),
       CASE WHEN id % 19 = 0 THEN 'C' WHEN id > 200 THEN 'O' ELSE 'S' END
FROM purchase;

WITH line (no) AS (VALUES (1), (2), (3), (4), (5))
INSERT INTO sales_order_item (order_id, line_no, product_id, quantity, unit_price)
SELECT order_id, no, product_id, 1 + order_id * no % 7 % 6, unit_price
FROM sales_order
JOIN line ON no <= 1 + order_id % 5
JOIN product ON product_id = 1 + (order_id * 7 + no * 3) % 20;

COMMIT;
